using Orrin.Engine.Platform;

namespace Orrin.Client.MainView;

/// <summary>
/// The keys of the most important windows. Each opens its window from the world, as the button would, and closes the top window if its own
/// is open.
/// </summary>
internal static class WindowKeys
{
    private static readonly GameKey s_bag = new("Bag", "opens what you carry, and closes it", Key.B);
    private static readonly GameKey s_map = new("Map", "opens the map, and closes it", Key.M);
    private static readonly GameKey s_hero = new("Hero", "opens what you wear, and closes it", Key.C);
    private static readonly GameKey s_skills = new("Skills", "opens your skills, and closes them", Key.K);
    private static readonly GameKey s_quests = new("Quests", "opens your quests, and closes them", Key.L);

    private static readonly (GameKey Key, string Button, string Window)[] s_windowKeys =
    [
        (s_bag, "bag", "CharacterMainPanel"),
        (s_map, "mapBtn", "MapPanel"),
        (s_hero, "character", "CharacterMainPanel"),
        (s_skills, "skill", "SkillPanel"),
        (s_quests, "task", "TaskPanel"),
    ];

    /// <summary>Opens the window of a key that was pressed. True if the top window should close instead.</summary>
    public static bool Press()
    {
        foreach (var (key, button, window) in s_windowKeys)
        {
            if (!key.WasPressed)
                continue;
            if (UIManager.GetPanelScript(window).OrNull()?.IsShow() == true)
                return true;
            UIManager.GetPanelScript<PlayerMainPanel>().OrNull()?.PressFromWorld(button);
        }
        return false;
    }
}
