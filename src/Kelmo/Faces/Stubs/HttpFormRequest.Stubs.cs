/*
 * Accepts an integer and drops it, so the request stays unchanged.
 */
namespace Kelmo;

public partial class HttpFormRequest
{
    public void SetAuxInteger(int value)
    {
    }
}
