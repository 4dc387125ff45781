/*
 * Runs the panel that offers a dead role its ways back. ShowKilledContent clears what an earlier
 * death left, then sets up either the two fixed battle buttons or one copied button for each
 * choice that the server allows, and finally the buttons for help. Named timers drive the
 * countdowns and cooldowns. A click on a revive button only sends a request; the role is not
 * revived here. Clear also runs on closing, because the timer callbacks write to the panel's
 * nodes.
 */
using Orrin.Client.Features;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Rivals;
using Orrin.Client.Features.Social;
using Orrin.Client.Features.Wanted;
using Orrin.Client.Messages;
using Orrin.Client.Scene;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Combat;

/// <summary>
/// Shown after the role's death. Says who has killed it, where it can revive and what that costs, and lets the player call for help.
/// </summary>
public sealed class DeadPromptPanel : PanelLogic
{
    /// <summary>
    /// The timer names are keys: Clear ends a timer by the name it was started with, so a new timer
    /// needs its name there too.
    /// </summary>
    private const string SafeReviveTimer = "ButtonUnClick";
    private const string ZoneCountdownTimer = "TeamZoneRevive";
    private const int SafeReviveSeconds = 2;
    private const int ZoneCountdownSeconds = 10;
    private const int KilledByPlayer = 2;

    /// <summary>The buttons for help that show the cooldown of their call.</summary>
    private static readonly (string Button, int Cooldown, string Timer, string Text)[] s_helpCalls =
    [
        ("Helper01", HelpCalls.MasterCooldownId, "CallHelp_Master", "CallHelpMaster"),
        ("Helper02", HelpCalls.SwornCooldownId, "CallHelp_Sworn", "CallHelpSworn"),
        ("Helper03", HelpCalls.FriendCooldownId, "CallHelp_Friend", "CallHelpFriend"),
    ];

    /// <summary>
    /// Filled by AddChoice and emptied by Clear. In a battle it stays empty, so FindEnterButton
    /// finds nothing.
    /// </summary>
    private readonly List<Node> _choiceButtons = [];
    /// <summary>
    /// The buttons for revenge are bound once in OnInit and read this at the click, so they act on
    /// the latest killer.
    /// </summary>
    private string _attacker = "";

    /// <summary>
    /// The numbers are shared with the server, which lists them in Death.Choices and gets them back
    /// in the revive request. Don't renumber them.
    /// </summary>
    public enum ReviveButtonType
    {
        LOCAL_REVIVE = 0,
        NEAR_REVIVE = 1,
        KING_CITY_REVIVE = 2,
        CANCEL = 3,
        NO_REVIVE = 4,
        EXIT_SECRET = 5,
        JAIL_REVIVE = 6,
    }

    /// <summary>What the server reports about the death.</summary>
    /// <param name="Choices">Values of <see cref="ReviveButtonType"/> with commas in between.</param>
    /// <param name="Kind">2 if a player has killed the role.</param>
    /// <param name="Cost">The price in bound gold for reviving on the spot.</param>
    /// <param name="Times">The free revives that the player has used today.</param>
    /// <param name="PkMode">The fight mode of a player who has killed the role; otherwise 0.</param>
    public sealed record Death(string Choices, int Kind, string Killer, long Cost, int Times = 0, int PkMode = 0);

    /// <summary>
    /// In these modes SafeBtn and PlaceBtn replace the choices that the server sends.
    /// </summary>
    private static bool IsInBattle => GameSceneManager.mode is SceneMode.PlunderBattle or SceneMode.MeleeBattle;

    [OpenWith]
    public void ShowKilledContent(Death death)
    {
        _attacker = death.Killer;
        // Has to come before the content is built, since it would end the new timers and remove
        // the new buttons.
        Clear();
        Need("Prison").Active = Need("SelectPoint").Active = false;
        Need("Normal").Active = true;
        Need("SafeBtn").Active = Need("PlaceBtn").Active = IsInBattle;
        if (IsInBattle)
            ShowBattleChoices(death);
        else
            ShowChoices(death);
        ShowHelpers(death.Kind == KilledByPlayer);
        ObjectManager.mRole?.mDynamicUnit?.Stop();
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("Helper01"), () => CallHelp("Helper01", CallTypeDefine.CALL_TYPE_MASTERAPRTC));
        BindButton(Need<Button>("Helper02"), () => CallHelp("Helper02", CallTypeDefine.CALL_TYPE_SWORN));
        BindButton(Need<Button>("Helper03"), static () => ObjectManager.mRole?.Get<HelpCalls>().OnCallFriendHelp());
        BindButton(Need<Button>("Helper04"), () => UIManager.CreatePanel<EnemyChallengePanel>(true, 1, _attacker));
        BindButton(Need<Button>("Helper05"), () => UIManager.CreatePanel<WantedPublishPanel>(true, _attacker));
        BindButton(Need<Button>("Helper06"), static () => ObjectManager.mRole?.Get<HelpCalls>().OnCallGuildHelp());
        for (int i = 1; i <= 3; i++)
        {
            // The lambda needs its own copy. A for loop has a single i, which is 4 by the time a
            // button is clicked, so all three would ask for point 4.
            int point = i;
            BindButton(Need<Button>($"Point{i}"), () => RequestRevive(ReviveButtonType.NEAR_REVIVE, point));
        }
    }

    protected override void OnClose(bool forceClose) => Clear();

    /// <summary>The first choice that costs nothing.</summary>
    protected override Button? FindEnterButton() =>
        _choiceButtons.Find(static choice => !choice.Find("YuanBao")!.Active).OrNull()?.GetComponent<Button>();

    /// <summary>
    /// The message has a further argument if a point is given: NEAR_REVIVE with point 2 sends 1 and
    /// 2, without a point just 1.
    /// </summary>
    private static void RequestRevive(ReviveButtonType choice, int? point = null)
    {
        if (point is { } pointIndex)
            GameCommand.SendCustom(CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, (int)choice, pointIndex);
        else
            GameCommand.SendCustom(CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, (int)choice);
    }

    /// <summary>
    /// A cost of 0 or less passes without looking at the purse. With a cost but no role the
    /// comparison with true fails, so the answer is no.
    /// </summary>
    private static bool CanPay(long cost) => cost <= 0
        || ObjectManager.mRole?.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_BIND_GOLD, (int)cost, jumpTo: true, showTip: true) == true;

    /// <summary>In a battle the role revives by itself after a moment. The player can pay to revive on the spot.</summary>
    private void ShowBattleChoices(Death death)
    {
        bool isPlunder = GameSceneManager.mode == SceneMode.PlunderBattle;
        var safe = Need<Button>("SafeBtn");
        // Stays blocked until the countdown below ends.
        safe.Usable = false;
        BindButton(safe, ReviveSafely);
        BindButton(Need<Button>("PlaceBtn"), () =>
        {
            if (!CanPay(death.Cost))
                return;
            // The plunder battle has a message of its own, where 2 asks for the paid revive on the
            // spot and 1 for the safe one. The melee battle uses the ordinary revive request.
            if (isPlunder)
                GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC, 2);
            else
                RequestRevive(ReviveButtonType.LOCAL_REVIVE);
        });
        Need<Text>("Normal/Description").Content = UtilTools.FormatWith(TextManager.GetString("CampBattle_Tip2"), death.Cost);
        string label = TextManager.GetUIString("DeadPromptPanel_SafeResurgence") ?? "";
        // While 2 seconds remain the button shows the label with "(2)"; at 0 it shows the label
        // alone, becomes usable and the request is sent without a click.
        TimerManager.AddTimerCount(SafeReviveTimer, SafeReviveSeconds, (remaining, _) =>
        {
            Need<Text>("SafeBtn/Lbl_Revive").Content = remaining > 0 ? $"{label} ({remaining})" : label;
            if (remaining > 0)
                return;
            safe.Usable = true;
            ReviveSafely();
        });

        // Shared by the button and the end of the countdown.
        void ReviveSafely()
        {
            if (isPlunder)
                GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC, 1);
            else
                RequestRevive(ReviveButtonType.NEAR_REVIVE);
        }
    }

    private void ShowChoices(Death death)
    {
        // Can fall below 0. With 3 free revives and Times 1, 2 remain and the price is dropped;
        // with Times 3, 0 remain and a price above 0 applies. In a secret scene the price applies
        // even while free revives remain.
        int remainingFree = FreeRevives - death.Times;
        bool costs = death.Cost > 0 && (GameSceneManager.IsSecretScene() || remainingFree < 1);
        // For "0,2,6" this adds LOCAL_REVIVE and KING_CITY_REVIVE and skips JAIL_REVIVE, which
        // gets no button. An empty list adds none.
        foreach (string part in death.Choices.Split(',', StringSplitOptions.RemoveEmptyEntries))
            if ((ReviveButtonType)UtilTools.IntParse(part) is not ReviveButtonType.JAIL_REVIVE and var choice)
                AddChoice(choice, costs ? death.Cost : 0);
        Need<Text>("Normal/Description").Content = DescribeKiller(death) + FindAdvice(death.Killer)
            + DescribeFreeRevives(costs, remainingFree);
    }

    /// <summary>
    /// The daily allowance for the role's VIP level, with level 0 if there is no role. Without the
    /// table it is 0, so any price above 0 applies.
    /// </summary>
    private static int FreeRevives =>
        TemplateManager.GetTemplateData<VipRightData>()
            ?.GetVipMaxTimes("free_revive_times", ObjectManager.mRole?.IntOf(ObjPropDefine.PropVipLevel, 0) ?? 0) ?? 0;

    private void AddChoice(ReviveButtonType choice, long cost)
    {
        Node button = Need("ButtonPrefab").Copy(Need("Buttons"));
        button.Name = $"Choice{(int)choice}";
        _choiceButtons.Add(button);
        button.Active = true;
        // Reviving on the spot is the one choice with a price; the others ignore the cost passed
        // in.
        bool costs = choice == ReviveButtonType.LOCAL_REVIVE && cost > 0;
        var price = button.Find("YuanBao")!;
        // FindEnterButton reads this flag to tell free choices from paid ones, so that Enter never
        // picks one that costs gold.
        price.Active = costs;
        price.Find("Value")!.GetComponent<Text>()!.Content = $"{cost}";
        var label = button.Find("Text")!.GetComponent<Text>()!;
        label.Content = LabelOf(choice);
        BindButton(button.GetComponent<Button>(), () =>
        {
            // In team work, declining to revive just closes the panel and sends nothing. Elsewhere
            // it is sent like the other choices. A paid choice is sent only if CanPay agrees.
            if (choice == ReviveButtonType.NO_REVIVE && GameSceneManager.mode == SceneMode.TeamWork)
                HideSelf();
            else if (!costs || CanPay(cost))
                RequestRevive(choice);
        }, coolTime: 1);
        // LabelOf gives this choice an empty text, which the countdown fills in. When its 10
        // seconds are over the panel closes without a request, whatever the scene.
        if (choice == ReviveButtonType.NO_REVIVE)
            TimerManager.AddTimerCount(ZoneCountdownTimer, ZoneCountdownSeconds, (remaining, _) =>
            {
                label.Content = UtilTools.FormatWith(TextManager.GetUIString("DeadPromptPanel_NO_REVIVE"), remaining);
                if (remaining <= 0)
                    HideSelf();
            });
    }

    private static string LabelOf(ReviveButtonType choice)
    {
        bool isSecret = GameSceneManager.IsSecretScene();
        // In a secret scene two choices are worded differently: reviving on the spot uses the coin
        // text, and returning to the king's city reads as cancel. A value without a key, such as
        // NO_REVIVE, gets an empty label.
        string key = choice switch
        {
            ReviveButtonType.LOCAL_REVIVE => isSecret ? "DeadPromptPanel_COIN_REVIVE" : "DeadPromptPanel_LOCAL_REVIVE",
            ReviveButtonType.NEAR_REVIVE => "DeadPromptPanel_NEAR_REVIVE",
            ReviveButtonType.KING_CITY_REVIVE => isSecret ? "DeadPromptPanel_CANCEL" : "DeadPromptPanel_KING_CITY_REVIVE",
            ReviveButtonType.CANCEL => "DeadPromptPanel_CANCEL",
            ReviveButtonType.EXIT_SECRET => "DeadPromptPanel_ExitSecret",
            _ => "",
        };
        return key == "" ? "" : TextManager.GetUIString(key) ?? "";
    }

    private static string DescribeKiller(Death death)
    {
        // An empty killer means that nobody is to be named.
        if (death.Killer == "")
            return TextManager.GetString("DeadPrompt_alone");
        // Falls back to the raw identity if no name is known. The name is escaped so that
        // characters in it are not taken for markup.
        string killer = Text.Escape(TextManager.GetNameString(death.Killer) ?? death.Killer);
        // The fight mode is mentioned only for a player with a mode other than 0: Kind 2 with
        // PkMode 3 adds the text PKModeName3, while Kind 2 with PkMode 0 uses the plain sentence.
        return death is { Kind: KilledByPlayer, PkMode: not 0 }
            ? UtilTools.FormatWith(TextManager.GetString("DeadPrompt_killed"), killer, TextManager.GetUIString($"PKModeName{death.PkMode}"))
            : UtilTools.FormatWith(TextManager.GetString("DeadPrompt_killed2"), killer);
    }

    /// <summary>
    /// Advice on how to beat this enemy. Players who use auto combat may be killed by the same enemy several times, and can read it here.
    /// </summary>
    private static string FindAdvice(string killer) =>
        $"DeadPrompt_against_{killer}" is var key && TextManager.HasSysString(key)
            ? "\n" + LabelTool.BattleYellow(TextManager.GetSysString(key))
            : "";

    /// <summary>Says that reviving is free at this level, or how many free revives remain today. Otherwise empty.</summary>
    private static string DescribeFreeRevives(bool costs, int remaining)
    {
        // When reviving costs something, a count of free revives would contradict the price on the
        // button.
        if (costs || ObjectManager.mRole is not { } role)
            return "";
        // Tested before the count, so a role up to and including ReviveLevel reads that reviving
        // is free, however many free revives remain.
        if (role.mLevel <= GameConfigManager.GetIntVal("ReviveLevel"))
            return "\n" + TextManager.GetString("DeadPrompt_cost_none");
        return remaining > 0 ? "\n" + UtilTools.FormatWith(TextManager.GetUIString("TotayLeftReviveTime"), remaining, FreeRevives) : "";
    }

    /// <summary>Shows the buttons for help and revenge.</summary>
    private void ShowHelpers(bool byPlayer)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        Need<Text>("FirendHelpCost").Content = GameConfigManager.GetStrVal("CallHelpCost") ?? "";
        var friends = role.Get<Friendships>().friendRecord;
        // Needs at least one listed master or apprentice whose offline value is 0.
        Need("Helper01").Active = role.Get<Mentoring>().masterApprenticeReccord.GetOfficeMAList().Exists(
            static member => member.offline == 0);
        // An online friend counts only with relation 1 and a sowrnAisTime that has already been
        // reached.
        Need("Helper02").Active = friends.GetOnlineFriendList().Exists(
            static friend => friend.relation == 1 && friend.sowrnAisTime <= UtilTools.GetUTCTime());
        Need("Helper03").Active = friends.GetOnlineFriendList().Count > 0;
        // Revenge needs a player as the killer, and is not offered in the battle modes.
        Need("Helper04").Active = Need("Helper05").Active = byPlayer && !IsInBattle;
        Need("Helper06").Active = role.mstrGuildName.Length > 0 && role.miGuildPosition == 0;
        // Hides the whole list if it would be empty. Helper05 needs no check, as it is always
        // switched together with Helper04.
        Need("HelpList").Active = GameSceneManager.sceneID <= GameSceneManager.LastOpenScene && role.groupID < 0
            && Array.Exists((string[])["Helper01", "Helper02", "Helper03", "Helper04", "Helper06"], helper => Need(helper).Active);
        foreach (var (button, cooldown, timer, text) in s_helpCalls)
            ShowCD(button, role.Get<Skills>().skillCDData.GetSkillCd(cooldown), timer, text);
    }

    /// <summary>
    /// Without a cooldown the button is usable at once and no timer starts. Otherwise the time left
    /// replaces the label until the timer reaches 0. Each call has its own timer name, so the
    /// cooldowns run side by side.
    /// </summary>
    private void ShowCD(string button, float seconds, string timer, string text)
    {
        var call = Need<Button>(button);
        var label = Need<Text>($"{button}/Lbl_Revive");
        call.Usable = seconds <= 0;
        label.Content = HelpLabelOf(text);
        if (seconds > 0)
            TimerManager.AddTimerCount(timer, seconds, (remaining, _) =>
            {
                call.Usable = remaining <= 0;
                label.Content = remaining > 0 ? UtilTools.ConvertSecsToTime(remaining) : HelpLabelOf(text);
            });
    }

    /// <summary>Without a master, the player can call the apprentices instead.</summary>
    private static string HelpLabelOf(string call)
    {
        // Comparing with false matters: without a role the result is null, and the text for
        // calling the master stays.
        bool isMaster = call == "CallHelpMaster"
            && ObjectManager.mRole?.Get<Mentoring>().masterApprenticeReccord.IsHasMaster() == false;
        return TextManager.GetUIString(isMaster ? "CallHelpApprentices" : call) ?? "";
    }

    private void CallHelp(string button, CallTypeDefine callType)
    {
        // If the call is refused, the button keeps its text and stays usable.
        if (!HelpCalls.OnLogicRequestCallHelp(callType))
            return;
        Need<Text>($"{button}/Lbl_Revive").Content = TextManager.GetUIString("CallHelpSuccess") ?? "";
        // Stays blocked until the panel is shown again, when ShowCD sets the button from the
        // cooldown.
        Need<Button>(button).Usable = false;
    }

    /// <summary>Ends all timers and removes the buttons of the choices.</summary>
    private void Clear()
    {
        // Ends the timers as well as the buttons, because the NO_REVIVE countdown writes to the
        // label of a button that is destroyed below.
        TimerManager.Destroy(SafeReviveTimer);
        TimerManager.Destroy(ZoneCountdownTimer);
        foreach (var call in s_helpCalls)
            TimerManager.Destroy(call.Timer);
        foreach (var choice in _choiceButtons)
            if (choice != null)
                choice.Destroy();
        _choiceButtons.Clear();
    }
}
