using System.Numerics;

namespace Orrin.Client.Messages;

// What the server says of skills.
public static partial class MessageHandler
{
    /// <summary>The skill that somebody is about to use.</summary>
    public static CastSkillInfo? cast_skill_info_;

    /// <summary>Skills that were announced and have not begun.</summary>
    public static Dictionary<long, CastSkillInfo> mCastSkillDic { get; } = [];

    /// <summary>A skill that somebody uses.</summary>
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
