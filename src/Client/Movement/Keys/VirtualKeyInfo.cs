/*
 * Pairs a skill ID with the lock state of its key, which starts as Lock.
 */
namespace Orrin.Client.Movement.Keys;

public enum VirtualKeyLock
{
    None = 0,
    Lock = 1,
    UnLock = 2,
}

/// <summary>The skill on a key.</summary>
public sealed class VirtualKeyInfo(string mSkillID)
{
    public string mSkillID = mSkillID;
    public VirtualKeyLock mLock = VirtualKeyLock.Lock;
}
