using System.Numerics;

namespace Orrin.Client.Messages;

// The skills that the server has announced.
public static partial class MessageHandler
{
    /// <summary>Not used.</summary>
    public static CastSkillInfo? cast_skill_info_;

    /// <summary>The latest casts by their numbers, also those that are over.</summary>
    public static Dictionary<long, CastSkillInfo> mCastSkillDic { get; } = [];

    public sealed class CastSkillInfo
    {
        public long Uid;
        public string SkillID = "";
        public string StrIdent = "";
        public Vector3 TarPos;
        public float Deg;
        public int iSprint;
    }
}
