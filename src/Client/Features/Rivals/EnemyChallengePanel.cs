using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Rivals;

/// <summary>Lets the player challenge an enemy and wait for the answer, or answer another player's challenge.</summary>
public sealed class EnemyChallengePanel : PanelLogic
{
    private const int Accepted = 1;
    private const int Refused = 0;

    private ThirdRoleBaseInfo _baseInfo = new();
    private ModelUIFactory.UIModelsInfo? _modelLoader;

    /// <summary>The enemy whose data was requested, and the one whose data is shown.</summary>
    private string _requestedName = "", _currentName = "";

    private string _modelStage = "";

    /// <summary>The player whose challenge still needs an answer, or empty.</summary>
    private string _challenger = "";
    private long _killTime;
    private double _deadline;

    private bool _isWaiting;

    protected override void OnInit()
    {
        CreateRowPool<EnemyRow>(Need("EnemyRow"));
        BindButton("CloseBtn", HideSelf);
        BindButton("HelpBtn", static () => UIManager.CreatePanel<SystemTips>(true,
            TextManager.GetUIString("Func_EnemyChallenge"), TextManager.GetUIString("EnemyChallengePanel_Help")));
        BindButton("ListBtn", () => Need("EnemyList").Active = true);
        BindButton("CloseList", () => Need("EnemyList").Active = false);
        BindButton("ConfirmBtn", () => OnConfirm(_currentName));
        BindButton("AcceptBtn", () =>
        {
            Answer(Accepted);
            HideSelf();
        });
        BindButton("RefuseBtn", () =>
        {
            Answer(Refused);
            HideSelf();
        });
    }

    /// <param name="showParams">Nothing, or 1 and the name of the enemy to challenge.</param>
    protected override void OnOpen(params object?[] showParams)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        role.Get<Profiles>().PageArrived.Add(this, OnPage);
        role.Get<SystemNews>().Answered.Add(this, OnAnswer);
        ShowPlayer(role);
        FriendRecordItem[] enemies = [.. role.Get<Friendships>().enemyRecord.GetAllData().Values];
        ShowRowsFromStart<EnemyRow>(Need<RecyclingList>("Enemies"), enemies.Length,
            (row, index) => row.Show(enemies[^(index + 1)], Choose));

        // By default, the enemy whose level is closest to the player's.
        string name = showParams is [_, string named, ..] ? named : enemies.MinBy(enemy => Math.Abs(enemy.level - role.mLevel))?.name ?? "";
        SetState(name.Length > 0 ? "Call" : "Alone");
        if (name.Length == 0)
            ShowModels(null);
        SelecteEnemy(name);
    }

    protected override void OnRefresh(params object?[] showParams) => OnOpen(showParams);

    /// <summary>Shows the challenge of another player.</summary>
    /// <param name="killTime">When the two enemies last had a quarrel; 0 if they aren't enemies.</param>
    public void ReveiveChallenge(int milliseconds, string name, long killTime)
    {
        (_challenger, _killTime, _deadline) = (name, killTime, World.Clock.RealTime + (milliseconds / 1000.0));
        SetState("Called");
        SelecteEnemy(name);
        BindTextFormat(Need<Text>("Words"),
            killTime > 0 ? "EnemyChallengePanel_ReceiveChallenge_Text" : "EnemyChallengePanel_ReceiveChallenge_Stranger",
            UtilTools.ConvertSecsToSecend(killTime), Text.Escape(name));
        CountDown(milliseconds / 1000);
    }

    /// <summary>Waits for the answer after the enemy has received the challenge.</summary>
    public void OnChallenge()
    {
        SetState("Waits");
        Need<Text>("Words").Content = TextManager.GetUIString("EnemyChallengePanel_Waits");
        CountDown(Challenges.RevengeArenaConfig?.ChallengeAnswerTime ?? 0);
    }

    /// <summary>Closes the window when the enemy has refused or is busy.</summary>
    private void OnAnswer(string answer)
    {
        if (_isWaiting && answer is "challenge_refused" or "challenge_busy")
            HideSelf();
    }

    /// <summary>While waiting, the window has no close button, but Escape closes it. The answer arrives all the same.</summary>
    internal override bool TryClickClose()
    {
        if (!_isWaiting)
            return base.TryClickClose();
        HideSelf();
        return true;
    }

    /// <summary>
    /// Enter can send a challenge but never answers one: a challenge can appear just when the player wants to open the chat.
    /// </summary>
    protected override Button? FindEnterButton() => Need("ConfirmBtn").Active ? Need<Button>("ConfirmBtn") : null;

    /// <summary>
    /// If the player closes the window without an answer, a button in the main window reopens it until the challenge expires.
    /// </summary>
    protected override void OnClose(bool forceClose)
    {
        int secondsLeft = (int)(_deadline - World.Clock.RealTime);
        if (_challenger.Length > 0 && secondsLeft > 0 && PlayerMainPanel.Get<ChallengeOffer>() is { } offer)
            offer.OnChallengeClose(_challenger, secondsLeft, _killTime);
        else
            Answer(Refused);
        _challenger = "";
        ModelUIFactory.DestroyAndClear(ref _modelLoader);
    }

    private void Answer(int answer)
    {
        if (_challenger.Length == 0)
            return;
        _challenger = "";
        ObjectManager.mRole?.Get<Challenges>().ReplyChallenge(answer);
    }

    private void CountDown(int seconds) => Ui.CountDown.Start(
        Need<Text>("Time"), seconds,
        static left => UtilTools.FormatWith(TextManager.GetUIString("EnemyChallengePanel_ResponseTime"), left), HideSelf);

    /// <param name="state">Call, Alone, Called or Waits.</param>
    private void SetState(string state)
    {
        Need("EnemyList").Active = false;
        Need("ConfirmBtn").Active = state == "Call";
        Need("ListBtn").Active = state == "Call";
        Need("AcceptBtn").Active = Need("RefuseBtn").Active = state == "Called";
        _isWaiting = state == "Waits";
        Need("CloseBtn").Active = !_isWaiting;
        Need("Time").Active = state is "Called" or "Waits";
        Need("Enemy").Active = Need("Middle").Active = state != "Alone";
        Need<Text>("Words").Content = state == "Alone" ? TextManager.GetUIString("EnemyChallengePanel_NoEnemy") : "";
    }

    private void ShowPlayer(CRoleObject role)
    {
        Need<Text>("Me/Name").Content = Text.Escape(role.Name);
        BindTextFormat(Need<Text>("Me/Line/Level"), "PlayerCard_Level", role.mLevel);
        BindText("Me/Line/Power", $"{role.mRoleInfo.power:N0}", isPath: true);
    }

    private void Choose(string name)
    {
        Need("EnemyList").Active = false;
        if (name != _currentName)
            SelecteEnemy(name);
    }

    private void SelecteEnemy(string name)
    {
        if (name.Length == 0)
            return;
        (_requestedName, _currentName, _baseInfo) = (name, "", new());
        Need<Text>("Enemy/Name").Content = Text.Escape(name);
        Need<Text>("Enemy/Line/Level").Content = Need<Text>("Enemy/Line/Power").Content = "";
        Profiles.RequestPage(SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER, name);
    }

    private void OnPage((SNS_DATA_Em About, ValueList Page) message)
    {
        if (message.About == SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER)
            _baseInfo.UpdataInfo(message.Page, OnEnemyInfoCallBack);
    }

    private void OnEnemyInfoCallBack()
    {
        RoleInfo enemy = _baseInfo.mRoleInfo;
        if (enemy.name != _requestedName)
        {
            // The answer to an earlier request.
            _baseInfo = new();
            return;
        }

        _currentName = enemy.name;
        BindTextFormat(Need<Text>("Enemy/Line/Level"), "PlayerCard_Level", enemy.level);
        BindText("Enemy/Line/Power", $"{enemy.power:N0}", isPath: true);
        ShowModels(_baseInfo.mRoleModel);
    }

    private void ShowModels(RoleModel? enemy)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        var me = RoleModel.Of(role);

        // A single model stands in the middle, which needs another stage.
        string stage = enemy == null ? "RenderTextureModelWithOne" : "RenderTextureModelWithTwo";
        if (stage != _modelStage)
        {
            ModelUIFactory.DestroryUIModel(_modelLoader, entire: true);
            (_modelLoader, _modelStage) = (null, stage);
        }

        ModelUIFactory.CreateUIModels(stage, Need<RawImage>("Models"), enemy == null ? [me] : [me, enemy], lastInfo: _modelLoader,
            callback: info => _modelLoader = info);
    }

    private void OnConfirm(string enemy)
    {
        if (enemy.Length == 0 || ObjectManager.mRole is not { } role)
            return;
        if (role.Get<Friendships>().revengeRecordData.HasKey(enemy))
        {
            ShowTipText("EnemyChallengePanel_CantChallengeSame");
            return;
        }

        SystemPrompt.ShowMsgBox("", TextManager.GetUIString("EnemeyChallengTip"), PromptType.Style.CANCEL_OK, _ =>
        {
            string item = GameConfigManager.GetStrVal("EnemyChallengItemId") ?? "";
            if (role.Get<Purse>().HaveEnoughItem(item, GameConfigManager.GetIntVal("EnemyChallengItemNum"), jumpTo: true,
                () => Challenges.RequestChallenge(enemy)))
                Challenges.RequestChallenge(enemy);
        }, owner: this);
    }
}

/// <summary>An enemy in the list.</summary>
[Layout("EnemyChallengePanel/EnemyRow")]
public sealed class EnemyRow : SubPanelLogic
{
    public void Show(FriendRecordItem enemy, Action<string> choose)
    {
        Open();
        Need<Text>("Name").Content = Text.Escape(enemy.name);
        BindText("Power", $"{enemy.power:N0}");
        Need<UISprite>("Head").spriteName = UtilTools.GetSpriteName(enemy.job, enemy.sex);
        BindButton(Node.GetComponent<Button>(), () => choose(enemy.name), isClear: true);
    }
}
