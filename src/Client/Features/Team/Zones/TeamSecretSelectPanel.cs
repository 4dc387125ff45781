/*
 * Offers one toggle for each family that has a normal team zone, and keeps the chosen family in
 * _selectID until Confirm sends it with the ticket request.
 */
namespace Orrin.Client.Features.Team.Zones;

/// <summary>Asks in which family of zones a ticket shall give back one of today's runs.</summary>
public sealed class TeamSecretSelectPanel : PanelLogic
{
    private int _selectID;

    protected override void OnInit()
    {
        // Several zones share a family, so Distinct keeps one choice for each. Missing template
        // data gives an empty list.
        List<int> families = [.. (TemplateManager.GetTemplateData<TeamTypeData>()?.data ?? [])
            .Where(TeamAims.IsNormalTeamZone)
            .Select(static zone => zone.SecretType).Distinct()];
        List<Action> choices = BindTab(
            [.. families.Select(family => new ToggleTab { m_TabBtn = AddChoice(family), m_ToggleAction = () => _selectID = family })]);
        // Selects the first family at once, so that Confirm has a valid value before any click.
        choices.FirstOrDefault()?.Invoke();
        BindButton("Confirm", () => TeamZones.OnLogicUseNormalTicket(_selectID));
        BindButton("Cancel", HideSelf);
    }

    private Button AddChoice(int family)
    {
        Node choice = Need("TicketSelect").Copy(Need("SelectParent"));
        choice.Active = true;
        choice.FindBelow("SecretName")!.GetComponent<Text>()!.Content = TextManager.GetUIString($"SecretTypeName_{family}");
        return choice.GetComponent<Button>()!;
    }
}
