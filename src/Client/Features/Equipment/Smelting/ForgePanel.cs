using Orrin.Client.App;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// Melts old equipment down, up to six pieces at a time, for silver and experience. The game proposes pieces that the player won't miss; he
/// may choose others, or let it go on by itself up to a quality.
/// </summary>
public sealed class ForgePanel : PanelLogic
{
    public const int MaxCount = Limits.MeltedAtOnce;
    private const int MeltingSound = 127;
    private const float Patience = 4;

    private readonly List<PackDataViewBaseItem> _furnace = [];
    private readonly List<NormalItem> _cells = [];
    private QUALITYTYPE _quality;
    private bool _isAutomatic;
    private bool _isMelting;

    /// <summary>Up to which quality pieces are melted without a question.</summary>
    public enum QUALITYTYPE
    {
        GREEN = 1,
        BLUE = 2,
        PURPLE = 3,
        ORANGE = 4,
        RED = 5,
    }

    /// <summary>The equipment in the bag, plainest first.</summary>
    internal static List<PackDataViewBaseItem> AllEquipment =>
    [
        .. Instance.Get<PackageDataView>()!.mPackItems.Values.Where(static item => item.itemInfo is EquipItemInfo)
            .OrderBy(static item => item.itemInfo!.iColorLevel)
            .ThenBy(static item => item.itemInfo!.iLimitLevel)
            .ThenBy(static item => item.index),
    ];

    protected override void OnInit()
    {
        Need("AllPanel/PropPanel").GetOrAddComponent<SmeltLevel>();
        Need("SelectEquipPanel").GetOrAddComponent<SmeltChoice>().Init();
        for (int i = 0; i < MaxCount; i++)
            BindButton(PlaceOf(i).GetComponent<Button>(), Choose);
        BindButton(Need<Button>("BG_Closed/ClosedBtn"), HideSelf);
        BindButton(Need<Button>("AllPanel/Bottom/NormalBtn"), ConfirmFuseHandle);
        BindButton(Need<Button>("AllPanel/Bottom/QuickBtn"), ToggleAutomatic);
        BindButton(Need<Button>("AllPanel/ForgeTop/btnHelp"), static () => UIManager.CreatePanel(
            nameof(SystemTips), true, TextManager.GetUIString("ForgePanel_HelpTitle"), TextManager.GetUIString("ForgePanel_Help")));
        BindButton(Need<Button>("AllPanel/ForgeTop/Image"),
            static () => ShowTip.ShowItemTip(UtilsProp.GetItemInfo("CapitalSmelt", 0),
                ShowTip.OpenType.Others, 0, setLeft: false, showBG: true));
        BindQualities();
    }

    protected override void OnOpen(params object?[] showParams)
    {
        UIManager.HidePanel<FastUsePanel>();
        _isMelting = false;
        ChooseEquipForDefaultRule();
        SetAutomatic(false, "ForgePanel_Quick");
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Forge>().Smelted.Add(this, OnSucceed);
        role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_SMELT).Add(this, ShowSilver);
        ShowSilver(role.Get<Purse>().moneyData.MSmelt);
        string more = TemplateManager.GetTemplateData<VipRightData>()?.Find("vip_SMELT_INC_RATE")?.valueArray is { Length: > 0 } rates
            ? rates[Math.Min(role.VipLevel, rates.Length - 1)] : "0";
        Need("AllPanel/ForgeTop/ForgeMonthTip").Active = more != "0";
        BindTextFormat(Need<Text>("AllPanel/ForgeTop/ForgeMonthTip"), "PayShoppingPanel_ForgeMonthTip", more);
        Need("AllPanel/PropPanel").GetComponent<SmeltLevel>()!.Follow(role);
    }

    protected override void OnClose(bool forceClose)
    {
        TakeCells();
        Need("SelectEquipPanel").GetComponent<SmeltChoice>()!.Hide();
        SmeltChoice.Release();
    }

    private Node PlaceOf(int i) => Node.FindChild($"AllPanel/Top/ItemPoint{i}")!;

    private void ShowSilver(long amount) => Need<Text>("AllPanel/ForgeTop/Smeltlbl").Content = $"{amount:N0}";

    private void BindQualities()
    {
        _quality = (QUALITYTYPE)Config.GetForgeQuality();
        foreach (var (name, quality) in (ReadOnlySpan<(string, QUALITYTYPE)>)
            [("Green", QUALITYTYPE.GREEN), ("Blue", QUALITYTYPE.BLUE), ("Purple", QUALITYTYPE.PURPLE), ("Orange", QUALITYTYPE.ORANGE)])
        {
            Toggle toggle = Node.FindChild($"AllPanel/AutoParmConfigPanel/Container/{name}")!.GetComponent<Toggle>()!;
            toggle.SetSilently(quality == _quality);
            BindToggle(toggle, isOn =>
            {
                if (!isOn)
                    return;
                _quality = quality;
                Config.SaveForgeQuality((int)quality);
            });
        }
    }

    /// <summary>Takes what the player won't miss: what is no better than what he wears, and plain pieces that he can't wear.</summary>
    private void ChooseEquipForDefaultRule() => Take([.. AllEquipment
        .Where(static piece => RoleEquipmentInfo.GainOf((EquipItemInfo)piece.itemInfo!) <= 0
            || (piece.itemInfo!.iColorLevel < (int)ItemQuality.Purple && !IsBetter(piece)))
        .Take(MaxCount)]);

    private static bool IsBetter(PackDataViewBaseItem piece) => RoleEquipmentInfo.IsBetter((EquipItemInfo)piece.itemInfo!);

    /// <summary>Lays pieces into the furnace.</summary>
    private void Take(List<PackDataViewBaseItem> pieces)
    {
        _furnace.Clear();
        _furnace.AddRange(pieces);
        TakeCells();
        for (int i = 0; i < MaxCount; i++)
        {
            Node place = PlaceOf(i);
            place.FindChild("AddIcon")!.Active = i >= _furnace.Count;
            if (i >= _furnace.Count)
                continue;
            NormalItem? cell = UIManager.LoadCommonUIs<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem);
            if (cell == null)
                continue;
            cell.Open(new NormalItem.NormalItemParam
            {
                itemInfo = _furnace[i].itemInfo,
                battleAbility = _furnace[i].battleAbility,
                btnAction = Choose
            });
            cell.PutInto(place);
            _cells.Add(cell);
        }
        Need<Button>("AllPanel/Bottom/NormalBtn").Usable = _furnace.Count > 0;
    }

    private void TakeCells()
    {
        _cells.ForEach(static cell => Tween.Stop(cell.Node));
        NormalItem.GiveBack(_cells);
    }

    private void Choose()
    {
        if (!_isMelting)
            Need("SelectEquipPanel").GetComponent<SmeltChoice>()!.Open(_furnace, Take);
    }

    private void ConfirmFuseHandle()
    {
        if (_furnace.Count == 0)
            Tell("ForgePanel_NoEquipSelected");
        else if (_furnace.Exists(static piece => piece.itemInfo!.iColorLevel >= (int)ItemQuality.Orange))
            Ask("ForgePanel_Tip2");
        else if (_furnace.Exists(IsBetter))
            Ask("ForgePanel_Better");
        else
            FuseRequest();

        void Ask(string question)
            => SystemPrompt.ShowMsgBox(TextManager.GetUIString("ForgePanel_Tip1"), TextManager.GetUIString(question),
                PromptType.Style.CANCEL_OK, _ => FuseRequest(), owner: this);
    }

    /// <summary>Only what is still in the bag goes, and nothing while other pieces are in the fire.</summary>
    private void FuseRequest()
    {
        string[] pieces = [.. _furnace
            .Where(static piece => Instance.Get<PackageDataView>()!.GetPackItemByUID(piece.uniqueId) is not null)
            .Select(static piece => piece.uniqueId)];
        if (_isMelting || pieces.Length == 0)
            return;
        _isMelting = true;
        Need<Button>("AllPanel/Bottom/NormalBtn").Usable = false;
        Forge.OnLogicSmelt(pieces);
        Tween.Wait(Patience, Need("AllPanel/Top/ItemOverPoint")).OnEnd(OnFuseProcessFinishHandle);
    }

    /// <summary>The pieces fly into the fire.</summary>
    private void OnSucceed(Forge forge)
    {
        if (!_isMelting)
            return;
        Node fire = Need("AllPanel/Top/ItemOverPoint");
        Tween.Stop(fire);
        foreach (NormalItem cell in _cells)
        {
            cell.Node.TweenPosition(fire.Position, 0.6).WithEase(Ease.CubicIn);
            cell.Node.TweenScale(0.3f, 0.6);
        }
        new Sequence(fire)
            .Wait(0.6)
            .Then(() => SoundControl.PlayUIAudio(MeltingSound))
            .Then(fire.TweenScale(1.35f, 0.15)).Then(fire.TweenScale(1, 0.25))
            .Then(OnFuseProcessFinishHandle);
    }

    private void OnFuseProcessFinishHandle()
    {
        _isMelting = false;
        ChooseEquipForDefaultRule();
        if (_isAutomatic)
            AutoFuseHandle();
    }

    private void ToggleAutomatic()
    {
        if (_isAutomatic)
            SetAutomatic(false, "ForgePanel_Quick");
        else
            AutoFuseHandle();
    }

    /// <summary>Goes on by itself until something is too good, or nothing is left.</summary>
    private void AutoFuseHandle()
    {
        if (_furnace.Count == 0 || _furnace.Exists(piece => piece.itemInfo!.iColorLevel > (int)_quality))
        {
            SetAutomatic(false, "ForgePanel_Quick");
            Tell(_furnace.Count == 0 ? "ForgePanel_NoEquipSelected" : "ForgePanel_TooGood");
        }
        else if (_furnace.Exists(IsBetter))
        {
            SetAutomatic(false, "ForgePanel_Contine");
            Tell("ForgePanel_Tip6");
        }
        else
        {
            SetAutomatic(true, "ForgePanel_Pause");
            FuseRequest();
        }
    }

    private void SetAutomatic(bool isRunning, string label)
    {
        _isAutomatic = isRunning;
        BindText(Need<Text>("AllPanel/Bottom/QuickBtn/Text"), label);
    }
}
