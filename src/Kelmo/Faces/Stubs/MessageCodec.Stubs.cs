/*
 * Answers with constants; the codec and the state handed in are not read.
 */
namespace Kelmo;

public partial class MessageCodec
{
    public int StaticReturnOne() => 1;

    public int ReturnOne(MessageCodec codec, long state) => 1;

    public int ReturnZero(MessageCodec codec, long state) => 0;
}
