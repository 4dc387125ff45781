namespace Orrin.Client.Quests;

/// <summary>Announces what has opened to the role.</summary>
public sealed partial class FuncActivityPanel : PanelLogic
{
    public enum FuncActivityPanelType
    {
        PrePanel = 0,
        SuccessPanel = 1,
        SkillPanel = 2,
        HPSkill = 3,
    }
}
