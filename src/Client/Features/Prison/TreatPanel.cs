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
/// A prisoner on the square: those of his own nation plead for him, which shortens his time; the others mock him, which the crowd pays for.
/// </summary>
public sealed class TreatPanel : PanelLogic
{
    private const string Stage = "RenderTextureModelWithOne";
    private const float Cooling = 5;

    private bool _isPlead;
    private CGameObject? _target;
    private List<Jail.PrisonerData> _prisonerDatas = [];

    /// <summary>Whom the window shows; his looks may still be on their way.</summary>
    private string _shown = "";
    private ThirdRoleBaseInfo _baseInfo = new();
    private ModelUIFactory.UIModelsInfo? _modelLoader;

    [LiveResult]
    private Node? Model => _modelLoader?.oModels.FirstOrDefault().OrNull();

    /// <param name="check">The place of whom the player stands before.</param>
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
        if (_isPlead)
            Jail.AskPrisoners(PrisonerC2SMsg.PRISONER_ARENA_REQUEST_LIST);
        else
            ShowBody(_target.Name);
    }

    protected override void OnInit()
    {
        PoolRows<PrisonerRow>(Need("PrisonerRow"));
        BindButton("CloseBtn", HideSelf);
        BindButton(Need<Button>("PleadBtn"), Plead, coolTime: Cooling);
        BindButton(Need<Button>("InsultBtn"), () => Jail.AskPrisoners(PrisonerC2SMsg.PRISONER_ARENA_INSULT, _shown), coolTime: Cooling);
    }

    protected override void OnRole(CRoleObject role)
    {
        var jail = role.Get<Jail>();
        jail.PrisonersArrived.Add(this, OnPrisonersDataReceive);
        jail.Pleaded.Add(this, PleadSuccess);
        jail.Insulted.Add(this, InsultSuccess);
        role.Get<Profiles>().PageArrived.Add(this, OnPage);
        role.Changes(ObjPropDefine.PropPleadNum).Add(this, _ => ShowChances(role));
        role.Changes(ObjPropDefine.PropInsultNum).Add(this, _ => ShowChances(role));
    }

    protected override void OnClose(bool forceClose) => ModelUIFactory.GiveBack(ref _modelLoader);

    protected override Button FindEnterButton() => Need<Button>(_isPlead ? "PleadBtn" : "InsultBtn");

    /// <summary>He has been led away, or the player has left the scene.</summary>
    protected override void OnFrame()
    {
        if (IsShow() && !_isPlead && _target != null && ObjectManager.FindObject(_target.mstrIdent) == null)
            HideSelf();
    }

    private void OnPrisonersDataReceive(List<Jail.PrisonerData> prisoners)
    {
        _prisonerDatas = prisoners;
        ShowList();
        if (prisoners.Find(one => one.Name == _shown) is { } shown)
            ShowTime(shown);
        else if (prisoners.Count == 0 && _shown.Length > 0)
            HideSelf();
        else
            SelectPrisoner(prisoners.Find(one => one.Name == _target?.Name) ?? prisoners.FirstOrDefault());
    }

    private void ShowList() => StartRows<PrisonerRow>(
        Need<RecyclingList>("Prisoners"), _prisonerDatas.Count,
        (row, index) => row.Show(_prisonerDatas[index], _prisonerDatas[index].Name == _shown, SelectPrisoner, OnReleased));

    private void SelectPrisoner(Jail.PrisonerData? prisoner)
    {
        if (prisoner == null || prisoner.Name == _shown)
            return;
        ShowBody(prisoner.Name);
        ShowTime(prisoner);
        LoopScrollManager.RefreshData(Need<RecyclingList>("Prisoners"));
    }

    private void ShowTime(Jail.PrisonerData prisoner) => CountDown.Until(
        Need<Text>("CountDown"), prisoner.leftTime,
        static left => UtilTools.FormatWith(TextManager.GetUIString("TreatPanel_CountDown"), UtilTools.ConvertSecsToHours(left)));

    /// <summary>Once the last one is free there is nobody to look at.</summary>
    private void OnReleased(Jail.PrisonerData prisoner)
    {
        if (!_prisonerDatas.Remove(prisoner))
            return;
        if (_prisonerDatas.Count == 0)
        {
            HideSelf();
            return;
        }
        ShowList();
        if (prisoner.Name == _shown)
            SelectPrisoner(_prisonerDatas[0]);
    }

    private void PleadSuccess((string Name, int Seconds) plea)
    {
        if (_prisonerDatas.Find(one => one.Name == plea.Name) is not { } prisoner)
            return;
        prisoner.leftTime -= plea.Seconds;
        SystemText.ShowNoneSystemText(
            UtilTools.FormatWith(TextManager.GetUIString("TreatPanel_Pleaded"), Text.Escape(plea.Name), plea.Seconds / 60), true);
        if (prisoner.Name == _shown)
            ShowTime(prisoner);
        LoopScrollManager.RefreshData(Need<RecyclingList>("Prisoners"));
    }

    private void InsultSuccess(string name)
    {
        if (name != _shown)
            return;
        SystemText.ShowNoneSystemText(TextManager.GetUIString("TreatPanel_Insulted") ?? "", true);
        EffectControl.PlayEffect("EModel_Shame", _modelLoader?.oRoot, null);
        Play(ActionName.Splashing);
    }

    private void Plead()
    {
        if (_shown == ObjectManager.mRole?.Name)
            SystemText.ShowNoneSystemText(TextManager.GetSysString("sys_info_plead_failed_1") ?? "", true);
        else if (_shown.Length > 0)
            Jail.AskPrisoners(PrisonerC2SMsg.PRISONER_ARENA_PLEAD, _shown);
    }

    private void ShowChances(CRoleObject role)
    {
        int most = GameConfigManager.GetIntVal(_isPlead ? "PleadNumMax" : "PleadInsultNumMax"),
            done = _isPlead ? role.Get<Jail>().pleadNum : role.Get<Jail>().insultNum;
        BindTextFormat(Need<Text>("Chances"), _isPlead ? "TreatPanel_PleadNum" : "TreatPanel_InsultNum",
            UtilTools.BuildConsumeString(most - done, most));
        Need("Acts").Active = done < most;
    }

    private void ShowBody(string name)
    {
        (_shown, _baseInfo) = (name, new());
        Need<Text>("PrisonerName").Content = Text.Escape(name);
        Profiles.RequestPage(SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER, name);
    }

    private void OnPage((SNS_DATA_Em About, ValueList Page) news)
    {
        if (news.About == SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER)
            _baseInfo.UpdataInfo(news.Page, OnPlayerInfo);
    }

    private void OnPlayerInfo()
    {
        if (_baseInfo.mRoleInfo.name != _shown)
        {
            _baseInfo = new();
            return;
        }
        _baseInfo.mRoleModel.markId = "";
        ModelUIFactory.CreateUIModels(Stage, Need<RawImage>("Model"), [_baseInfo.mRoleModel], lastInfo: _modelLoader, callback: info =>
        {
            _modelLoader = info;
            Disarm();
            Play(ActionName.Showstreets);
        });
    }

    private void Disarm()
    {
        if (Model != null && Model.GetComponent<CharacterCombineCustom>() is { } parts)
        {
            parts.ChangeSkinMesh(null, RehandlePart.Weapon);
            parts.Combine(RoleTypeForCombine.Other, null);
        }
    }

    private void Play(int action)
    {
        Animator? body = Model == null ? null : Model.GetComponent<Animator>();
        if (body != null)
            body.Play(action);
    }
}

/// <summary>A prisoner in the list of his nation.</summary>
[Layout("TreatPanel/PrisonerRow")]
public sealed class PrisonerRow : SubPanelLogic
{
    public void Show(Jail.PrisonerData prisoner, bool isChosen, Action<Jail.PrisonerData> choose, Action<Jail.PrisonerData> whenFree)
    {
        Open();
        Need<UISprite>("Head").spriteName = UtilTools.GetSpriteName(prisoner.job, prisoner.sex);
        Need<Text>("Name").Content = Text.Escape(prisoner.Name);
        BindTextFormat(Need<Text>("Level"), "PlayerCard_Level", prisoner.level);
        BindTextFormat(Need<Text>("Kills"), "TreatPanel_Kills", prisoner.killCount);
        Need("Kills").Active = prisoner.killCount > 0;
        Need("Chosen").Active = isChosen;
        CountDown.Until(Need<Text>("Time"), prisoner.leftTime, UtilTools.ConvertSecsToHours, () => whenFree(prisoner));
        BindButton(Node.GetComponent<Button>(), () => choose(prisoner));
    }
}
