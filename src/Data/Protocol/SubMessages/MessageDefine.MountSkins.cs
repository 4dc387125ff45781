namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    /// <summary>A mount skin that the player owns.</summary>
    /// <param name="state">A <see cref="MountSkinState"/>.</param>
    public sealed record MountSkinItemData(string skinID, int state, int newSkinFlag)
    {
        public bool IsNew => newSkinFlag == 0;
    }
}
