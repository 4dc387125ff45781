using System.Numerics;

namespace Orrin.Client.Combat;

/// <summary>Plays what skills show, step by step.</summary>
public static partial class PlayEffectContorl
{
    /// <summary>Reads the table of what skills show.</summary>
    public static void initData() => Unbuilt.Here();

    public static void PlayEffect(string effectID, CGameObject obj, CGameObject? target, Vector3 dest, SkillInfo? skillInfo) => Unbuilt.Here();

    /// <summary>Null for an unknown name.</summary>
    public static PlayEffectInfo? GetEffectInfo(string strEffect) => Unbuilt.Here<PlayEffectInfo?>(null);

    public static void PlaySound(CGameObject obj, string sound, bool isOn) => Unbuilt.Here();
}
