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

/// <summary>The player and an enemy, face to face: to call him out, to answer him, or to wait for his answer.</summary>
public sealed class EnemyChallengePanel : PanelLogic
{
    private const int Accepts = 1;
    private const int Refuses = 0;

    private ThirdRoleBaseInfo _baseInfo = new();
    private ModelUIFactory.UIModelsInfo? _modelLoader;

    /// <summary>Whom the player has asked for, and whose data is shown.</summary>
    private string _asked = "", _currentName = "";

    private string _stage = "";

    /// <summary>Waits for an answer; empty once he has one.</summary>
    private string _challenger = "";
    private long _killTime;
    private double _end;

    private bool _waits;

    protected override void OnInit()
    {
        PoolRows<EnemyRow>(Need("EnemyRow"));
        BindButton("CloseBtn", HideSelf);
        BindButton("HelpBtn", static () => UIManager.CreatePanel<SystemTips>(true,
            TextManager.GetUIString("Func_EnemyChallenge"), TextManager.GetUIString("EnemyChallengePanel_Help")));
        BindButton("ListBtn", () => Need("EnemyList").Active = true);
        BindButton("CloseList", () => Need("EnemyList").Active = false);
        BindButton("ConfirmBtn", () => OnConfirm(_currentName));
        BindButton("AcceptBtn", () =>
        {
            Answer(Accepts);
            HideSelf();
        });
        BindButton("RefuseBtn", () =>
        {
            Answer(Refuses);
            HideSelf();
        });
    }

    /// <param name="showParams">Nothing, or 1 and the name of whom the player wants to call out.</param>
    protected override void OnOpen(params object?[] showParams)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        role.Get<Profiles>().PageArrived.Add(this, OnPage);
        role.Get<SystemNews>().Answered.Add(this, OnAnswer);
        ShowSelf(role);
        FriendRecordItem[] enemies = [.. role.Get<Friendships>().enemyRecord.GetAllData().Values];
        StartRows<EnemyRow>(Need<RecyclingList>("Enemies"), enemies.Length, (row, index) => row.Show(enemies[^(index + 1)], Choose));

        // Nobody fights who is much weaker.
        string name = showParams is [_, string named, ..] ? named : enemies.MinBy(enemy => Math.Abs(enemy.level - role.mLevel))?.name ?? "";
        ShowAs(name.Length > 0 ? "Call" : "Alone");
        if (name.Length == 0)
            ShowBodies(null);
        SelecteEnemy(name);
    }

    protected override void OnRefresh(params object?[] showParams) => OnOpen(showParams);

    /// <summary>Somebody calls the player out.</summary>
    /// <param name="killTime">When the player has killed him; 0 when they have no quarrel.</param>
    public void ReveiveChallenge(int milliseconds, string name, long killTime)
    {
        (_challenger, _killTime, _end) = (name, killTime, World.Clock.RealTime + (milliseconds / 1000.0));
        ShowAs("Called");
        SelecteEnemy(name);
        BindTextFormat(Need<Text>("Words"),
            killTime > 0 ? "EnemyChallengePanel_ReceiveChallenge_Text" : "EnemyChallengePanel_ReceiveChallenge_Stranger",
            UtilTools.ConvertSecsToSecend(killTime), Text.Escape(name));
        CountDown(milliseconds / 1000);
    }

    /// <summary>The other one has heard of it, and thinks.</summary>
    public void OnChallenge()
    {
        ShowAs("Waits");
        Need<Text>("Words").Content = TextManager.GetUIString("EnemyChallengePanel_Waits");
        CountDown(Challenges.RevengeArenaConfig?.ChallengeAnswerTime ?? 0);
    }

    /// <summary>There won't be a fight, and nothing to wait for.</summary>
    private void OnAnswer(string answer)
    {
        if (_waits && answer is "challenge_refused" or "challenge_busy")
            HideSelf();
    }

    /// <summary>Who waits for an answer has no button for it, but needn't look on: it comes all the same.</summary>
    internal override bool TryClickClose()
    {
        if (!_waits)
            return base.TryClickClose();
        HideSelf();
        return true;
    }

    /// <summary>Enter calls out. It answers nobody: a challenge comes unasked, as the player may be about to write.</summary>
    protected override Button? FindEnterButton() => Need("ConfirmBtn").Active ? Need<Button>("ConfirmBtn") : null;

    /// <summary>Who closes the window without an answer may think about it as long as the other one waits.</summary>
    protected override void OnClose(bool forceClose)
    {
        int left = (int)(_end - World.Clock.RealTime);
        if (_challenger.Length > 0 && left > 0 && PlayerMainPanel.Get<ChallengeOffer>() is { } offer)
            offer.OnChallengeClose(_challenger, left, _killTime);
        else
            Answer(Refuses);
        _challenger = "";
        ModelUIFactory.GiveBack(ref _modelLoader);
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
    private void ShowAs(string state)
    {
        Need("EnemyList").Active = false;
        Need("ConfirmBtn").Active = state == "Call";
        Need("ListBtn").Active = state == "Call";
        Need("AcceptBtn").Active = Need("RefuseBtn").Active = state == "Called";
        _waits = state == "Waits";
        Need("CloseBtn").Active = !_waits;
        Need("Time").Active = state is "Called" or "Waits";
        Need("Enemy").Active = Need("Middle").Active = state != "Alone";
        Need<Text>("Words").Content = state == "Alone" ? TextManager.GetUIString("EnemyChallengePanel_NoEnemy") : "";
    }

    private void ShowSelf(CRoleObject role)
    {
        BindText("Me/Name", Text.Escape(role.Name), isPath: true);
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
        (_asked, _currentName, _baseInfo) = (name, "", new());
        BindText("Enemy/Name", Text.Escape(name), isPath: true);
        Need<Text>("Enemy/Line/Level").Content = Need<Text>("Enemy/Line/Power").Content = "";
        Profiles.RequestPage(SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER, name);
    }

    private void OnPage((SNS_DATA_Em About, ValueList Page) news)
    {
        if (news.About == SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER)
            _baseInfo.UpdataInfo(news.Page, OnEnemyInfoCallBack);
    }

    private void OnEnemyInfoCallBack()
    {
        RoleInfo enemy = _baseInfo.mRoleInfo;
        if (enemy.name != _asked)
        {
            // Another one was asked for before.
            _baseInfo = new();
            return;
        }

        _currentName = enemy.name;
        BindTextFormat(Need<Text>("Enemy/Line/Level"), "PlayerCard_Level", enemy.level);
        BindText("Enemy/Line/Power", $"{enemy.power:N0}", isPath: true);
        ShowBodies(_baseInfo.mRoleModel);
    }

    private void ShowBodies(RoleModel? enemy)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        var me = RoleModel.Of(role);

        // One who is alone stands in the middle, on a stage of his own.
        string stage = enemy == null ? "RenderTextureModelWithOne" : "RenderTextureModelWithTwo";
        if (stage != _stage)
        {
            ModelUIFactory.DestroryUIModel(_modelLoader, entire: true);
            (_modelLoader, _stage) = (null, stage);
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
            Tell("EnemyChallengePanel_CantChallengeSame");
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

/// <summary>Somebody who has done the player harm.</summary>
[Layout("EnemyChallengePanel/EnemyRow")]
public sealed class EnemyRow : SubPanelLogic
{
    public void Show(FriendRecordItem enemy, Action<string> choose)
    {
        Open();
        BindText("Name", Text.Escape(enemy.name));
        BindText("Power", $"{enemy.power:N0}");
        Need<UISprite>("Head").spriteName = UtilTools.GetSpriteName(enemy.job, enemy.sex);
        BindButton(Node.GetComponent<Button>(), () => choose(enemy.name), isClear: true);
    }
}
