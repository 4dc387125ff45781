using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

/// <summary>A message from a game feature on the server to its counterpart in the client.</summary>
public sealed class MessageServerCustom : TMessageBase<MessageServerCustom>, IReleaseAble
{
    /// <summary>The feature's message id.</summary>
    public int Cmd = -1;

    /// <summary>Valid while the message is being handled.</summary>
    public ValueList Args = ValueList.Get();

    public override bool Load(LoadArchive loadAr)
    {
        Release();
        if (!loadAr.ReadInt16(out int count)
            || count < 1
            || !loadAr.ReadUInt8(out uint tag)
            || tag != (uint)VarType.VT_INT32
            || !loadAr.ReadInt32(out Cmd))
            return false;

        return ServerDataHelper.LoadVarList(loadAr, count - 1, Args) == count - 1;
    }

    public void Release()
    {
        Cmd = -1;
        Args.Clear();
    }
}
