namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    /// <summary>A skin for mounts that the player owns.</summary>
    /// <param name="state">A <see cref="MountSkinState"/>.</param>
    /// <param name="newSkinFlag">0 until the player has looked at it.</param>
    public sealed record MountSkinItemData(string skinID, int state, int newSkinFlag)
    {
        public bool IsNew => newSkinFlag == 0;
    }
}
