namespace Kelmo;

/// <summary>
/// The service of a host program around the client. This client has none; scripts know the delegate type.
/// </summary>
public class DesktopHostBridge
{
    public delegate void HttpDelegate(int resultCode, string responseString, int length, bool isSuccess);
}
