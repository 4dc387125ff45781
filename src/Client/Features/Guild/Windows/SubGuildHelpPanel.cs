/*
 * Combines several small dialogs in one box, of which Show makes one part visible at a time. The
 * public methods choose the part, its title and the action for the shared confirm button, which is
 * kept in _confirm. Notice and declaration are checked, confirmed by the player and then sent, and
 * the box stays open until the server reports success. The short name is sent directly, while help
 * texts and the upgrade countdown have nothing to confirm.
 */
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Guild;

/// <summary>Edits the guild's notice, declaration and short name, lists what speeds up an upgrade, and shows help texts.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Help, IsBox = true, NodePath = "SubPanels/HelpPanel")]
public sealed class SubGuildHelpPanel : GuildPage
{
    private const float ConfirmCooldownSeconds = 3;

    /// <summary>
    /// Show replaces this action for each part. The button is bound once to a lambda that reads the
    /// field at the click, so it always runs the latest one.
    /// </summary>
    private Action _confirm = static () => { };

    protected override bool LeadsToBuildings => true;

    /// <param name="isNotice">False for the declaration.</param>
    public void Edit(bool isNotice)
    {
        // Show comes first because it sets the part and the action. The text then starts with the
        // guild's present wording, which IsNew later compares with the input.
        Show("Edit", isNotice ? "GuildInfoPanel_Notice" : "GuildListPanel_PurposeTitle", isNotice ? SendNotice : SendDeclaration);
        Need<InputField>("Input").Limit = isNotice ? Limits.GuildNoticeLength : Limits.GuildDeclarationLength;
        Need<InputField>("Input").Text = isNotice ? Guild.guildInfo.Announcement : Guild.guildInfo.declaration;
        BindText("EditTip", isNotice ? "ModiAnoucnceTip" : "ModiDeclarationTip");
    }

    public void ChangeShortName()
    {
        Show("Short", "GuildModiNameTipTitle", SendShortName);
        Need<InputField>("InputShort").Text = "";
    }

    /// <param name="text">The text itself, not its key.</param>
    public void Explain(string text)
    {
        Show("Explanation", "WishPanel_HelpTitle", null);
        Need<Text>("Explained").Content = text;
    }

    /// <summary>Lists the activities that speed up a building's upgrade.</summary>
    public void ShowSpeedUps(GuildBuildingType type)
    {
        Show("Speed", "GuildBuildAcceletate", null);
        // The pattern fails both for a missing building and for one that isn't being upgraded.
        // There is nothing to count down then, so the box closes.
        if (Guild.GetGuildBuildInfo(type) is not { buildState: GuildBuildingState.GUILD_BUILDING_STATE_LEVELUPING } building)
        {
            Hide();
            return;
        }
        // The callback does two jobs: it moves the bar and returns the text for the remaining
        // time. Hide closes the box when the time is up.
        CountDown.Until(Need<Text>("Left"), building.FinishTime, left =>
        {
            Need<Slider>("WorkBar").Value = building.ShareLeft;
            return UtilTools.ConvertSecsToHours(left);
        }, Hide);
    }

    protected override void OnInit()
    {
        BindClosing();
        BindButton("BtnCancel", Hide);
        BindButton("BtnConfirm", () => _confirm());
        // The field is cut to its short form when editing ends, so the player sees what will be
        // sent. SendShortName applies the same rule again and doesn't depend on this event.
        Need<InputField>("InputShort").Ended.Add(text => Need<InputField>("InputShort").Text = ToShortName(text));
        foreach (var row in TemplateManager.GetTemplateData<GuildLocalActivityData>()?.GetAccelerateActivitys() ?? [])
            AddSpeedUp(row);
    }

    protected internal override Button FindEnterButton() => Need<Button>("BtnConfirm");

    protected override void OnRole(CRoleObject role)
    {
        role.Get<GuildLife>().guildNoticeModifyCallBack.Add(this, HideOnSuccess);
        role.Get<GuildLife>().guildDeclarationCallBack.Add(this, HideOnSuccess);
        // The notice is the part shown by default. A later call to another public method replaces
        // it.
        Edit(isNotice: true);
    }

    /// <summary>The first character after any spaces. A surrogate pair counts as none, since the server refuses it.</summary>
    internal static string ToShortName(string text) =>
        text.TrimStart() is [var letter, ..] && !char.IsSurrogate(letter) ? $"{letter}" : "";

    private void Show(string part, string title, Action? confirm)
    {
        // The name must be one of these four, otherwise no part is visible.
        foreach (string name in (string[])["Edit", "Short", "Explanation", "Speed"])
            Need("Parts").Find(name)!.Active = name == part;
        BindText("Title", title);
        Need("BtnConfirm").Active = Need("BtnCancel").Active = confirm != null;
        // The action is reset even though the button is hidden, because FindEnterButton still
        // returns that button. An old action could otherwise remain behind a help text.
        _confirm = confirm ?? (static () => { });
    }

    private void AddSpeedUp(GuildLocalActivityTpl row)
    {
        Node helper = Need("Helper").Copy(Need("Helpers"));
        helper.Active = true;
        helper.FindChild("HelperName")!.GetComponent<Text>()!.Content = TextManager.GetUIString($"GuildActivity_Name{row.Type}");
        helper.FindChild("HelperTime")!.GetComponent<Text>()!.Content = $"–{UtilTools.ConvertSecsToHours(row.Acceleratetime)}";
        // Only these two activities have a place to go to. For the others the result is null and
        // their button is hidden.
        Action? go = (GuildActivityMode)row.Type switch
        {
            GuildActivityMode.Task => static () => Guild.GoToTask(),
            GuildActivityMode.Kidnapper => static () => Guild.GoToKidnapper(),
            _ => null,
        };
        helper.FindChild("BtnGo")!.Active = go != null;
        BindButton(helper.FindChild("BtnGo")!.GetComponent<Button>(), () =>
        {
            go?.Invoke();
            UIManager.HidePanel(UIManager.GetPanelScript<GuildPanel>());
        });
    }

    private void SendNotice()
    {
        string text = Need<InputField>("Input").Text;
        // The text is read once and captured, so the request contains what was checked here, even
        // if the field changes while the question is open.
        if (IsNew(text, Guild.guildInfo.Announcement, "GuildInfoPanel_NoticeEmpty"))
            Ask(TextManager.GetString("GuildChangeAnnounceTip"), () => Send(() => GuildLife.OnLogicModifyGuildNotice(text)));
    }

    private void SendDeclaration()
    {
        string text = Need<InputField>("Input").Text;
        int price = GameConfigManager.GetIntVal("GuildDeclarationCost");
        if (!IsNew(text, Guild.guildInfo.declaration, "GuildInfoPanel_AnounceEmpty"))
            return;
        // This is a local function because it has two ways in: directly below if the gold
        // suffices, or as the purse's callback. In both cases the player confirms the price before
        // the request is sent.
        void ConfirmPrice() => Ask(UtilTools.FormatWith(TextManager.GetString("GuildChangeDeclaration") ?? "", price),
            () => Send(() => GuildLife.OnLogicQueryModifyGuildDeclaration(text)));
        if (ObjectManager.mRole?.Get<Purse>()
            .HaveEnoughMoney(CapitalType.CAPITAL_Gold, price, jumpTo: true, ConfirmPrice, showTip: true) == true)
            ConfirmPrice();
    }

    private void SendShortName()
    {
        // Leading spaces are skipped and one character is kept: "  Orrin" gives "O". Only spaces,
        // or a leading surrogate pair, give an empty name and the notice below.
        string name = ToShortName(Need<InputField>("InputShort").Text);
        if (name.Length == 0)
        {
            GuildLife.ShowNotice("GuildModiShortNameEmpty");
            return;
        }
        GuildLife.OnLogicModiGuildShortName(name);
        // Unlike the notice and the declaration, the short name closes the box at once, without
        // waiting for an answer.
        Hide();
    }

    /// <summary>Disables the button for some seconds, so that the player doesn't send the request twice.</summary>
    private void Send(Action request)
    {
        ButtonCoolTimerManager.Click(Need<Button>("BtnConfirm"), ConfirmCooldownSeconds);
        request();
    }

    /// <summary>A refused text stays, so that the player can correct it.</summary>
    private void HideOnSuccess(GuildAnswer answer)
    {
        // An answer can arrive after the player has moved on to another part. The check of "Edit"
        // keeps it from closing that one.
        if (IsOpened && answer.IsDone && Need("Edit").Active)
            Hide();
    }

    private static bool IsNew(string text, string before, string empty)
    {
        // Emptiness is tested first, so an empty text gets its own notice even if the old text was
        // empty too. The parameter "empty" is the key of that notice.
        string? refusal = text.Length == 0 ? empty : text == before ? "GuildInfoPanel_Err_WordSame" : null;
        if (refusal != null)
            GuildLife.ShowNotice(refusal);
        return refusal == null;
    }
}
