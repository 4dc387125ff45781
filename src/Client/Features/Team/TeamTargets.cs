namespace Orrin.Client.Features.Team;

/// <summary>Lets the player choose what a team is for: a kind of venture and, below it, one of its places.</summary>
[Layout("TeamPanel/Targets")]
public sealed class TeamTargets : UIBase
{
    public TplTeamType? Chosen { get; private set; }

    /// <summary>Tells what the player has chosen.</summary>
    public Listeners<TplTeamType> Changed { get; } = new();

    private static TeamAims? Aims => ObjectManager.mRole?.Get<TeamAims>();

    /// <summary>What a kind of venture is called.</summary>
    public static string NameOf(int type) => TextManager.GetUIString($"{(TeamPanel.TeamType)type}");

    /// <summary>Chooses an aim, or the first one that is open.</summary>
    public void Choose(int id = -1)
    {
        if (Aims is not { } aims)
            return;
        var open = TeamAims.GetTotalType().SelectMany(aims.GetOpenTeamZoneByType).ToList();
        if ((open.Find(aim => aim.ID == id) ?? open.FirstOrDefault()) is not { } chosen)
            return;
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
            List<TplTeamType> places = aims.GetOpenTeamZoneByType(type);
            if (places.Count == 0)
                continue;
            bool isChosen = Chosen!.Type == type;
            Add(list, "TeamTypeBtn", NameOf(type), isChosen, places[0].ID);
            if (isChosen && places.Count > 1)
                foreach (TplTeamType place in places)
                    Add(list, "SubTeamTypeBtn", TextManager.GetUIString(place.Name), place == Chosen, place.ID);
        }
    }

    private void Add(Node list, [NodeName] string template, string name, bool isChosen, int id)
    {
        Node copy = Need(template).Copy(list);
        copy.Active = true;
        copy.FindBelow("Text")!.GetComponent<Text>()!.Content = name;
        Button button = copy.GetComponent<Button>()!;
        button.IsChosen = isChosen;
        BindButton(button, () => Choose(id), ButtonAniType.none, soundIndex: 120);
    }
}
