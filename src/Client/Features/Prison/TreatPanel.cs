/*
 * Runs a window with two modes, which Show picks by comparing the target's nation with the
 * player's. To plead, it requests the list of prisoners, and the answer decides who is shown; to
 * insult, it shows the target at once without a list. Either way LoadPrisoner sets _shownName and
 * requests a profile page, which fills _baseInfo and then leads to the model. The answers come
 * later through the listeners set in OnRole, so the handlers of pleas, insults and profiles
 * compare names with _shownName before they touch the shown prisoner. PrisonerRow draws one entry
 * and reports clicks and the end of a sentence.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Animation;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Prison;

/// <summary>
/// The prisoners on the square. Players plead for those of their own nation, which shortens the sentence, or insult one of the other nation
/// for an award.
/// </summary>
public sealed class TreatPanel : PanelLogic
{
    private const string Stage = "RenderTextureModelWithOne";
    private const float CooldownSeconds = 5;

    /// <summary>
    /// ShowChances and the Enter button also depend on this, so Show sets it before anything else
    /// in the window.
    /// </summary>
    private bool _isPlead;
    private CGameObject? _target;
    /// <summary>
    /// The same list object that PrisonersArrived passes, not a copy. The rows read it by index, so
    /// they must be shown again after an entry is removed.
    /// </summary>
    private List<Jail.PrisonerData> _prisonerDatas = [];

    /// <summary>The name of the shown prisoner. The model may still be loading.</summary>
    private string _shownName = "";
    /// <summary>
    /// Replaced for each prisoner, so that nothing of the one before stays in it.
    /// </summary>
    private ThirdRoleBaseInfo _baseInfo = new();
    private ModelUIFactory.UIModelsInfo? _modelLoader;

    [LiveResult]
    private Node? Model => _modelLoader?.oModels.FirstOrDefault().OrNull();

    /// <param name="check">Names the prisoner before whom the player stands.</param>
    [OpenWith]
    public void Show(CheckPos check)
    {
        _target = ObjectManager.FindObject(check.NPCstrID);
        if (_target == null || ObjectManager.mRole is not { } role)
        {
            HideSelf();
            return;
        }
        _isPlead = _target.IntOf(ObjPropDefine.PropNation, 0) == role.Nation;
        Need<Text>("Title").Content = TextManager.GetUIString(_isPlead ? "TreatPanel_Plead" : "TreatPanel_Insult");
        foreach (string node in (string[])["PleadBtn", "Prisoners", "CountDown"])
            Need(node).Active = _isPlead;
        Need("InsultBtn").Active = Need("Shame").Active = !_isPlead;
        ShowChances(role);
        // Nobody is selected here when pleading. OnPrisonersDataReceive does that once the list is
        // there.
        if (_isPlead)
            Jail.SendPrisonerRequest(PrisonerC2SMsg.PRISONER_ARENA_REQUEST_LIST);
        else
            LoadPrisoner(_target.Name);
    }

    protected override void OnInit()
    {
        CreateRowPool<PrisonerRow>(Need("PrisonerRow"));
        BindButton("CloseBtn", HideSelf);
        BindButton(Need<Button>("PleadBtn"), Plead, coolTime: CooldownSeconds);
        // The name is read at the click, not when the button is bound, so the request names
        // whoever is shown by then.
        BindButton(Need<Button>("InsultBtn"),
            () => Jail.SendPrisonerRequest(PrisonerC2SMsg.PRISONER_ARENA_INSULT, _shownName), coolTime: CooldownSeconds);
    }

    protected override void OnRole(CRoleObject role)
    {
        var jail = role.Get<Jail>();
        jail.PrisonersArrived.Add(this, OnPrisonersDataReceive);
        jail.Pleaded.Add(this, PleadSuccess);
        jail.Insulted.Add(this, InsultSuccess);
        role.Get<Profiles>().PageArrived.Add(this, OnProfilePage);
        // Both counters are watched in either mode. ShowChances reads just the one that belongs to
        // the current mode.
        role.Changes(ObjPropDefine.PropPleadNum).Add(this, _ => ShowChances(role));
        role.Changes(ObjPropDefine.PropInsultNum).Add(this, _ => ShowChances(role));
    }

    protected override void OnClose(bool forceClose) => ModelUIFactory.DestroyAndClear(ref _modelLoader);

    protected override Button FindEnterButton() => Need<Button>(_isPlead ? "PleadBtn" : "InsultBtn");

    /// <summary>Closes the window when the shown prisoner of the other nation has gone.</summary>
    protected override void OnFrame()
    {
        // Looks the target up again by its identifier, since _target still refers to the object
        // after it has left. When pleading, the list decides when to close instead.
        if (IsShow() && !_isPlead && _target != null && ObjectManager.FindObject(_target.mstrIdent) == null)
            HideSelf();
    }

    private void OnPrisonersDataReceive(List<Jail.PrisonerData> prisoners)
    {
        _prisonerDatas = prisoners;
        ShowList();
        // If the shown prisoner is still listed, only the countdown starts again, and the model
        // stays. If the list is empty and someone was shown, the window closes. Otherwise the
        // prisoner whom the player stands before is selected, or the first one if that name isn't
        // listed. With an empty list and nobody shown, SelectPrisoner gets null and does nothing.
        if (prisoners.Find(prisoner => prisoner.Name == _shownName) is { } shown)
            ShowTime(shown);
        else if (prisoners.Count == 0 && _shownName.Length > 0)
            HideSelf();
        else
            SelectPrisoner(prisoners.Find(prisoner => prisoner.Name == _target?.Name) ?? prisoners.FirstOrDefault());
    }

    private void ShowList() => ShowRowsFromStart<PrisonerRow>(
        Need<RecyclingList>("Prisoners"), _prisonerDatas.Count,
        (row, index) => row.Show(_prisonerDatas[index], _prisonerDatas[index].Name == _shownName, SelectPrisoner, OnReleased));

    private void SelectPrisoner(Jail.PrisonerData? prisoner)
    {
        // Choosing the shown prisoner again mustn't request the profile and build the model a
        // second time.
        if (prisoner == null || prisoner.Name == _shownName)
            return;
        // This sets _shownName, which the rows compare with their own name, so the refresh has to
        // come after it.
        LoadPrisoner(prisoner.Name);
        ShowTime(prisoner);
        LoopScrollManager.RefreshData(Need<RecyclingList>("Prisoners"));
    }

    private void ShowTime(Jail.PrisonerData prisoner) => CountDown.Until(
        Need<Text>("CountDown"), prisoner.leftTime,
        static left => UtilTools.FormatWith(TextManager.GetUIString("TreatPanel_CountDown"), UtilTools.ConvertSecsToHours(left)));

    /// <summary>Closes the window once the last prisoner is free.</summary>
    private void OnReleased(Jail.PrisonerData prisoner)
    {
        // A row's countdown may end for a prisoner who is no longer in the list, for example after
        // a newer list has arrived.
        if (!_prisonerDatas.Remove(prisoner))
            return;
        if (_prisonerDatas.Count == 0)
        {
            HideSelf();
            return;
        }
        // The rows come first, because the indexes have moved: after the first of three is
        // removed, only 0 and 1 are valid. Entry 0 exists below, as the empty list has already
        // returned.
        ShowList();
        if (prisoner.Name == _shownName)
            SelectPrisoner(_prisonerDatas[0]);
    }

    private void PleadSuccess((string Name, int Seconds) plea)
    {
        if (_prisonerDatas.Find(candidate => candidate.Name == plea.Name) is not { } prisoner)
            return;
        // Changes the entry that the rows read, so the refresh at the end is enough to update the
        // list. The message gives whole minutes: 150 seconds are shown as 2.
        prisoner.leftTime -= plea.Seconds;
        SystemText.ShowNoneSystemText(
            UtilTools.FormatWith(TextManager.GetUIString("TreatPanel_Pleaded"), Text.Escape(plea.Name), plea.Seconds / 60), true);
        if (prisoner.Name == _shownName)
            ShowTime(prisoner);
        LoopScrollManager.RefreshData(Need<RecyclingList>("Prisoners"));
    }

    private void InsultSuccess(string name)
    {
        if (name != _shownName)
            return;
        SystemText.ShowNoneSystemText(TextManager.GetUIString("TreatPanel_Insulted") ?? "", true);
        EffectControl.PlayEffect("EModel_Shame", _modelLoader?.oRoot, null);
        Play(ActionName.Splashing);
    }

    private void Plead()
    {
        // A plea for oneself is refused here with a message and sends nothing. Before any prisoner
        // is loaded, a click has no effect.
        if (_shownName == ObjectManager.mRole?.Name)
            SystemText.ShowNoneSystemText(TextManager.GetSysString("sys_info_plead_failed_1") ?? "", true);
        else if (_shownName.Length > 0)
            Jail.SendPrisonerRequest(PrisonerC2SMsg.PRISONER_ARENA_PLEAD, _shownName);
    }

    private void ShowChances(CRoleObject role)
    {
        // With a limit of 10 and 3 used, the text gets 7 and 10. At 10 used, the buttons' parent
        // node is hidden.
        int max = GameConfigManager.GetIntVal(_isPlead ? "PleadNumMax" : "PleadInsultNumMax"),
            used = _isPlead ? role.Get<Jail>().pleadNum : role.Get<Jail>().insultNum;
        BindTextFormat(Need<Text>("Chances"), _isPlead ? "TreatPanel_PleadNum" : "TreatPanel_InsultNum",
            UtilTools.BuildConsumeString(max - used, max));
        Need("Acts").Active = used < max;
    }

    private void LoadPrisoner(string name)
    {
        (_shownName, _baseInfo) = (name, new());
        // Only the displayed text is escaped. Requests and comparisons need the name as it is.
        Need<Text>("PrisonerName").Content = Text.Escape(name);
        Profiles.RequestPage(SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER, name);
    }

    private void OnProfilePage((SNS_DATA_Em About, ValueList Page) news)
    {
        if (news.About == SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER)
            _baseInfo.UpdataInfo(news.Page, OnPlayerInfo);
    }

    private void OnPlayerInfo()
    {
        // After a quick change from A to B, A's page can arrive while B is shown. It is dropped
        // along with the object it filled, and B's page then fills a new one.
        if (_baseInfo.mRoleInfo.name != _shownName)
        {
            _baseInfo = new();
            return;
        }
        (_baseInfo.mRoleModel.markId, _baseInfo.mRoleModel.isUnarmed) = ("", true);
        ModelUIFactory.CreateUIModels(Stage, Need<RawImage>("Model"), [_baseInfo.mRoleModel], lastInfo: _modelLoader, callback: info =>
        {
            // Must be set before Play, which finds the model through it.
            _modelLoader = info;
            Play(ActionName.Showstreets);
        });
    }

    private void Play(int action)
    {
        // Without a model or an Animator nothing is played, so an insult may succeed while the
        // model is still loading.
        Animator? animator = Model == null ? null : Model.GetComponent<Animator>();
        if (animator != null)
            animator.Play(action);
    }
}

/// <summary>A prisoner in the list of the player's nation.</summary>
[Layout("TreatPanel/PrisonerRow")]
public sealed class PrisonerRow : SubPanelLogic
{
    public void Show(Jail.PrisonerData prisoner, bool isChosen, Action<Jail.PrisonerData> choose, Action<Jail.PrisonerData> onFree)
    {
        Open();
        Need<UISprite>("Head").spriteName = UtilTools.GetSpriteName(prisoner.job, prisoner.sex);
        Need<Text>("Name").Content = Text.Escape(prisoner.Name);
        BindTextFormat(Need<Text>("Level"), "PlayerCard_Level", prisoner.level);
        BindTextFormat(Need<Text>("Kills"), "TreatPanel_Kills", prisoner.killCount);
        // Set in both cases, because a row is reused for other prisoners.
        Need("Kills").Active = prisoner.killCount > 0;
        Need("Chosen").Active = isChosen;
        // The callback holds the prisoner and not the index, which may have moved by the time the
        // countdown ends.
        CountDown.Until(Need<Text>("Time"), prisoner.leftTime, UtilTools.ConvertSecsToHours, () => onFree(prisoner));
        BindButton(Node.GetComponent<Button>(), () => choose(prisoner));
    }
}
