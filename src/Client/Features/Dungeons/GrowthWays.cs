using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Quests;

namespace Orrin.Client.Features.Dungeons;

/// <summary>Where a role grows, for whoever has lost and wants to come back stronger. Windows include Common/Growth.xml for it.</summary>
[Layout("Common/Growth")]
public sealed class GrowthWays : UIBase
{
    private static readonly (string Button, FuncType Function, string Window)[] s_ways =
    [
        ("melt", FuncType.Melt, nameof(CharacterMainPanel)), ("forge", FuncType.Forge, nameof(ForgePanel)),
        ("skill", FuncType.Skill, nameof(SkillPanel)),
        ("mount", FuncType.Mount, nameof(MountPanel)),
    ];

    /// <summary>The role's window opens where his gear gets stronger.</summary>
    private static readonly UIManager.PanelCall s_toStrengthen = static window =>
        ((CharacterMainPanel)window).ShowEquipTab(CharacterMainPanel.EquipPanelTab.Strengthen);

    /// <param name="leave">Leaves the place of the fight. The window that the player has chosen opens outside.</param>
    public void Offer(Action leave)
    {
        foreach (var (button, function, window) in s_ways)
        {
            Need(button).Active = ObjectManager.mRole?.Get<Functions>().CheckFuncActivity(function, false) == true;
            BindButton(Need<Button>(button), () =>
            {
                UIManager.ResetSnapShotPanel(window, function == FuncType.Melt ? [s_toStrengthen] : [], force: true);
                leave();
            });
        }
    }
}
