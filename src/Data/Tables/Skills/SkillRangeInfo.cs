using Orrin.Framework.Tools.Maths;

namespace Orrin.Data.Tables;

/// <summary>The shape of a hit area.</summary>
public enum HitRangT
{
    ForSingleTarget = 0,

    /// <summary>A sector of a ring.</summary>
    ForCircular = 1,
    ForRectRange = 2,
    ForCircleRadius = 3,
}

/// <summary>The area of a hit, and its effect on the targets.</summary>
public sealed class SkillRangeInfo
{
    public string strID { get; set; } = "";
    public HitRangT strHitRangeType { get; set; }
    public HitRangeCylinder HitRangeCylinder { get; set; }
    public HitRangeRectangular HitRangeRectangular { get; set; } = new();

    /// <summary>The radius of <see cref="HitRangT.ForCircleRadius"/>.</summary>
    public int iHitRangePosCylinder { get; set; }

    /// <summary>The duration of the knock-back, in seconds.</summary>
    public float time { get; set; }
    public float attackedDistance { get; set; }

    /// <summary>The usual reaction of common monsters: 0 they flinch, 2 they fall, 3 they fly, 4 they are juggled.</summary>
    public int attackedT { get; set; }
    public string effectId { get; set; } = "";
    public string attackedAnimCond { get; set; } = "";

    /// <summary>Whether players, too, can react as <see cref="attackedT"/> says. Otherwise they flinch at most.</summary>
    public bool bForcePlayEffect { get; set; }
}

public sealed class HitRangeRectangular
{
    /// <summary>How far its centre lies in front of the caster.</summary>
    public float fDistance { get; set; }
    public int iWidth { get; set; }

    /// <summary>Its length in the caster's direction.</summary>
    public int iHeight { get; set; }
}
