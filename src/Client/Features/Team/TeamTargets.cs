/*
 * Builds a list of buttons with two levels, activities and their zones, from the targets open to
 * the player. Choose picks a target, stores it, rebuilds the list and then raises Changed. Each
 * button calls Choose with its own id, so a click takes the same path as a call from outside.
 */
namespace Orrin.Client.Features.Team;

/// <summary>Lets the player choose a team's target: an activity and, below it, one of its zones.</summary>
[Layout("TeamPanel/Targets")]
public sealed class TeamTargets : UIBase
{
    /// <summary>
    /// Null until Choose first finds an open target. A call that finds none keeps the earlier
    /// choice and raises nothing.
    /// </summary>
    public TplTeamType? Chosen { get; private set; }

    /// <summary>Raised with the chosen target.</summary>
    public Listeners<TplTeamType> Changed { get; } = new();

    private static TeamAims? Aims => ObjectManager.mRole?.Get<TeamAims>();

    /// <summary>The name of an activity.</summary>
    public static string NameOf(int type) => TextManager.GetUIString($"{(TeamPanel.TeamType)type}");

    /// <summary>Chooses a target by its id, or the first one that is open.</summary>
    public void Choose(int id = -1)
    {
        if (Aims is not { } aims)
            return;
        // The targets stay in the order of the activities, so an unknown or closed id, or the
        // default -1, falls back to the first open target of the first activity that has one.
        var open = TeamAims.GetTotalType().SelectMany(aims.GetOpenTeamZoneByType).ToList();
        if ((open.Find(target => target.ID == id) ?? open.FirstOrDefault()) is not { } chosen)
            return;
        // Must be set before Show, which reads it without a null check to mark the chosen buttons.
        Chosen = chosen;
        Show(aims);
        Changed.Raise(chosen);
    }

    private void Show(TeamAims aims)
    {
        Node list = Need<ScrollView>("Types").Content!;
        foreach (Node old in list.Children)
            old.Destroy();
        foreach (int type in TeamAims.GetTotalType())
        {
            List<TplTeamType> targets = aims.GetOpenTeamZoneByType(type);
            if (targets.Count == 0)
                continue;
            bool isChosen = Chosen!.Type == type;
            // The activity's button carries the id of its first target. Three open targets in the
            // chosen activity give one button plus three below it; a single target gives just the
            // activity's button.
            AddButton(list, "TeamTypeBtn", NameOf(type), isChosen, targets[0].ID);
            if (isChosen && targets.Count > 1)
                foreach (TplTeamType target in targets)
                    AddButton(list, "SubTeamTypeBtn", TextManager.GetUIString(target.Name), target == Chosen, target.ID);
        }
    }

    private void AddButton(Node list, [NodeName] string template, string name, bool isChosen, int id)
    {
        Node copy = Need(template).Copy(list);
        copy.Active = true;
        copy.FindBelow("Text")!.GetComponent<Text>()!.Content = name;
        Button button = copy.GetComponent<Button>()!;
        button.IsChosen = isChosen;
        BindButton(button, () => Choose(id), ButtonAniType.none, soundIndex: 120);
    }
}
