using Orrin.Framework;

namespace Orrin.Client.Combat;

/// <summary>The role's skills and meridians.</summary>
public sealed partial class SkillPanel : PanelLogic
{
    /// <summary>The acupoint that the player looks at.</summary>
    [NotStored] public Meridian? meridian { get; private set; }
}
