namespace Orrin.Client.Features.Social;

/// <summary>
/// A player in a list: head, name, career, nation, level, power and guild, a remark, and up to three buttons. A click on the row opens the
/// player's menu. Windows include Common/Person.xml for it.
/// </summary>
[Layout("Common/Person")]
public class PersonRow : SubPanelLogic
{
    private const int MaxButtons = 3;

    /// <param name="remark">The player's state: offline, on the way here, and so on.</param>
    /// <param name="buttons">The actions that this list is for; the menu has the others.</param>
    public void Show(Information person, string remark = "", params ReadOnlySpan<SystemBtnItem> buttons)
    {
        Open();
        Need<UISprite>("Head/Icon").spriteName = UtilTools.GetSpriteName(person.Job, person.Sex);
        Need("Vip").Active = person.Vip > 0;
        Need<UISprite>("Vip").spriteName = UtilTools.GetVipIconName(person.Vip);
        Need<UISprite>("Job").spriteName = UtilTools.GetJobIconSpriteName(person.Job);
        Need<UISprite>("Nation").spriteName = UtilTools.GetNationSpriteName(person.Nation);
        Need("Nation").Active = person.Nation > 0;
        Need<Text>("Name").Content = Text.Escape(person.Name);
        Need("Level").Active = person.Level > 0;
        BindTextFormat(Need<Text>("Level"), "PlayerCard_Level", person.Level);
        Need("Sword").Active = Need("Power").Active = person.Power > 0;
        Need<Text>("Power").Content = $"{person.Power:N0}";
        Need<Text>("Guild").Content = Text.Escape(person.Guild);
        Need("Remark").Active = remark.Length > 0;
        Need<Text>("Remark").Content = remark;
        for (int i = 0; i < MaxButtons; i++)
            ShowButton(Need<Button>($"Button{i + 1}"), i < buttons.Length ? buttons[i] : null);
        BindButton(Node.GetComponent<Button>(), () => PlayerMenu.Show(person), ButtonAniType.none);
    }

    /// <summary>Replaces the usual menu, for lists with actions of their own. Call it after <see cref="Show"/>.</summary>
    public void SetMenu(Information person, Func<List<SystemBtnItem>> actions) => BindButton(
        Node.GetComponent<Button>(), () => UIManager.CreatePanel<SystemBtnList>(menu => menu.Show(actions(), person)), ButtonAniType.none);

    private void ShowButton(Button button, SystemBtnItem? item)
    {
        button.Node.Active = item != null;
        if (item == null)
            return;
        button.Node.Find("Text")!.GetComponent<Text>()!.Content = item.Name;
        BindButton(button, item.Fun);
    }
}
