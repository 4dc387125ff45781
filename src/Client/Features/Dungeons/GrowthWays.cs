using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Quests;

namespace Orrin.Client.Features.Dungeons;

/// <summary>
/// Buttons to the windows in which a role gets stronger, shown after a defeat. Windows include Common/Growth.xml for them.
/// </summary>
[Layout("Common/Growth")]
public sealed class GrowthWays : UIBase
{
    private static readonly (string Button, FuncType Function, string Window)[] s_targets =
    [
        ("melt", FuncType.Melt, nameof(CharacterMainPanel)), ("forge", FuncType.Forge, nameof(ForgePanel)),
        ("skill", FuncType.Skill, nameof(SkillPanel)),
        ("mount", FuncType.Mount, nameof(MountPanel)),
    ];

    private static readonly UIManager.PanelCall s_openStrengthenTab = static window =>
        ((CharacterMainPanel)window).ShowEquipTab(CharacterMainPanel.EquipPanelTab.Strengthen);

    /// <param name="leave">Leaves the scene of the fight. The chosen window opens afterwards.</param>
    public void BindButtons(Action leave)
    {
        foreach (var (button, function, window) in s_targets)
        {
            Need(button).Active = ObjectManager.mRole?.Get<Functions>().CheckFuncActivity(function, false) == true;
            BindButton(Need<Button>(button), () =>
            {
                UIManager.ResetSnapShotPanel(window, function == FuncType.Melt ? [s_openStrengthenTab] : [], force: true);
                leave();
            });
        }
    }
}
