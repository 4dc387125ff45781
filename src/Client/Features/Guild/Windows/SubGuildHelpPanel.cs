using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Guild;

/// <summary>Changes the guild's notice, declaration and short name, tells what speeds a building up, and explains things.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Help, IsOver = true, At = "SubPanels/HelpPanel")]
public sealed class SubGuildHelpPanel : GuildPage
{
    private const int ShortNameLength = 1;
    private const float Patience = 3;

    private Action _confirm = static () => { };

    protected override bool LeadsToBuildings => true;

    /// <param name="isNotice">Otherwise the declaration.</param>
    public void Edit(bool isNotice)
    {
        Show("Edit", isNotice ? "GuildInfoPanel_Notice" : "GuildListPanel_PurposeTitle", isNotice ? SendNotice : SendDeclaration);
        Need<InputField>("Input").Limit = isNotice ? Limits.GuildNotice : Limits.GuildDeclaration;
        Need<InputField>("Input").Text = isNotice ? Guild.guildInfo.Announcement : Guild.guildInfo.declaration;
        BindText("EditTip", isNotice ? "ModiAnoucnceTip" : "ModiDeclarationTip");
    }

    public void ChangeShortName()
    {
        Show("Short", "GuildModiNameTipTitle", SendShortName);
        Need<InputField>("InputShort").Text = "";
    }

    /// <param name="text">The words themselves.</param>
    public void Explain(string text)
    {
        Show("Explanation", "WishPanel_HelpTitle", null);
        Need<Text>("Explained").Content = text;
    }

    /// <summary>What speeds up the work on a building.</summary>
    public void ShowHelpers(GuildBuildingType type)
    {
        Show("Speed", "GuildBuildAcceletate", null);
        if (Guild.GetGuildBuildInfo(type) is not { buildState: GuildBuildingState.GUILD_BUILDING_STATE_LEVELUPING } building)
        {
            Hide();
            return;
        }
        CountDown.Until(Need<Text>("Left"), building.Ends, left =>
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
        Need<InputField>("InputShort").Ended.Add(text => Need<InputField>("InputShort").Text = FirstOf(text));
        foreach (var row in TemplateManager.GetTemplateData<GuildLocalActivityData>()?.GetAccelerateActivitys() ?? [])
            AddHelper(row);
    }

    protected internal override Button FindEnterButton() => Need<Button>("BtnConfirm");

    protected override void OnRole(CRoleObject role)
    {
        role.Get<GuildLife>().guildNoticeModifyCallBack.Add(this, HideWhenDone);
        role.Get<GuildLife>().guildDeclarationCallBack.Add(this, HideWhenDone);
        Edit(isNotice: true);
    }

    /// <summary>One character; one that takes two places counts as none, since the server couldn't keep it whole.</summary>
    internal static string FirstOf(string text) =>
        text.Length >= ShortNameLength && !char.IsSurrogate(text[0]) ? text[..ShortNameLength] : "";

    private void Show(string part, string title, Action? confirm)
    {
        foreach (string name in (string[])["Edit", "Short", "Explanation", "Speed"])
            Need("Parts").Find(name)!.Active = name == part;
        BindText("Title", title);
        Need("BtnConfirm").Active = Need("BtnCancel").Active = confirm != null;
        _confirm = confirm ?? (static () => { });
    }

    private void AddHelper(GuildLocalActivityTpl row)
    {
        Node helper = Need("Helper").Copy(Need("Helpers"));
        helper.Active = true;
        helper.FindChild("HelperName")!.GetComponent<Text>()!.Content = TextManager.GetUIString($"GuildActivity_Name{row.Type}");
        helper.FindChild("HelperTime")!.GetComponent<Text>()!.Content = $"–{UtilTools.ConvertSecsToHours(row.Acceleratetime)}";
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
        if (IsNew(text, Guild.guildInfo.Announcement, "GuildInfoPanel_NoticeEmpty"))
            Ask(TextManager.GetString("GuildChangeAnnounceTip"), () => Send(() => GuildLife.OnLogicModifyGuildNotice(text)));
    }

    private void SendDeclaration()
    {
        string text = Need<InputField>("Input").Text;
        int price = GameConfigManager.GetIntVal("GuildDeclarationCost");
        if (!IsNew(text, Guild.guildInfo.declaration, "GuildInfoPanel_AnounceEmpty"))
            return;
        void AskForPrice() => Ask(UtilTools.FormatWith(TextManager.GetString("GuildChangeDeclaration") ?? "", price),
            () => Send(() => GuildLife.OnLogicQueryModifyGuildDeclaration(text)));
        if (ObjectManager.mRole?.Get<Purse>()
            .HaveEnoughMoney(CapitalType.CAPITAL_Gold, price, jumpTo: true, AskForPrice, showTip: true) == true)
            AskForPrice();
    }

    private void SendShortName()
    {
        string name = FirstOf(Need<InputField>("InputShort").Text);
        if (name.Length == 0)
        {
            GuildLife.Tell("GuildModiShortNameEmpty");
            return;
        }
        GuildLife.OnLogicModiGuildShortName(name);
        Hide();
    }

    /// <summary>While the answer is on its way, the text still stands there. Nobody shall pay for it twice.</summary>
    private void Send(Action request)
    {
        ButtonCoolTimerManager.Click(Need<Button>("BtnConfirm"), Patience);
        request();
    }

    /// <summary>A text that is refused stays, so that the player can mend it.</summary>
    private void HideWhenDone(GuildAnswer answer)
    {
        if (IsOpened && answer.IsDone && Need("Edit").Active)
            Hide();
    }

    private static bool IsNew(string text, string before, string empty)
    {
        string? refusal = text.Length == 0 ? empty : text == before ? "GuildInfoPanel_Err_WordSame" : null;
        if (refusal != null)
            GuildLife.Tell(refusal);
        return refusal == null;
    }
}
