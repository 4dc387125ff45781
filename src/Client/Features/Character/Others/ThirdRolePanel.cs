/*
 * Opens a window on another player, filled from two separate answers: one with attributes, looks
 * and equipment, one with the mount. Look creates a new collector for each and sends both
 * requests. OnPage hands each incoming page to the collector of its kind, which calls
 * RefreshBaseInfo or RefreshMountInfo after its last page. The two can finish in either order. The
 * cells in _equips and the model in _model belong to the window, which gives them back on close.
 */
using System.Globalization;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Character;

/// <summary>Shows another player: attributes, and the role with its mount and equipment.</summary>
public sealed class ThirdRolePanel : PanelLogic
{
    /// <summary>
    /// The cells now in the slots, kept so that they can be recycled on the next refresh or on
    /// close.
    /// </summary>
    private readonly List<NormalItem> _equips = [];
    private ThirdRoleBaseInfo _baseInfo = new();
    private ThirdRoleMountInfo _mountInfo = new();
    private ModelUIFactory.UIModelInfo? _model;
    /// <summary>
    /// The name last asked for. RefreshBaseInfo compares it with the name in the answer.
    /// </summary>
    private string _queryRoleName = "";

    public static void Show(string roleName) => UIManager.CreatePanel<ThirdRolePanel>(window => window.Look(roleName));

    /// <summary>Requests a player's profile, and shows it when the answer arrives.</summary>
    [OpenWith]
    public void Look(string roleName)
    {
        _queryRoleName = roleName;
        (_baseInfo, _mountInfo) = (new(), new());
        (Need("Querying").Active, Need("MainInfo").Active) = (true, false);
        // Both collectors are new by now, so pages of an earlier player can't mix with collected
        // ones.
        Profiles.RequestPage(SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER, roleName);
        Profiles.RequestPage(SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_RIDE, roleName);
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("backBtn"), HideSelf);
        // The guild name is read at the press, not here, since Look replaces _baseInfo after this
        // binding.
        BindButton(Need<Button>("MainInfo/CharacterPanel/Left/Top/BG_Title/Guild"),
            () => Guild.GuildInfoPanel.Show(_baseInfo.mRoleInfo.guildName));
    }

    protected override void OnRole(CRoleObject role) => role.Get<Profiles>().PageArrived.Add(this, OnPage);

    protected override void OnClose(bool forceClose)
    {
        ModelUIFactory.DestroyAndClear(ref _model);
        NormalItem.Recycle(_equips);
    }

    /// <summary>
    /// For values that are already whole percents: 12 gives "12%".
    /// </summary>
    private static string Percent(int amount) => $"{amount}%";

    private void OnPage((SNS_DATA_Em About, ValueList Page) news)
    {
        if (news.About == SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER)
            _baseInfo.UpdataInfo(news.Page, RefreshBaseInfo);
        else if (news.About == SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_RIDE)
            _mountInfo.UpdataInfo(news.Page, RefreshMountInfo);
    }

    private void RefreshBaseInfo()
    {
        RoleInfo role = _baseInfo.mRoleInfo;
        // The event doesn't tell whose profile a page belongs to, so the name is checked after the
        // last page. The collector must be replaced, because a finished one would ignore the pages
        // of the awaited answer. Until those arrive, the window keeps showing the query.
        if (role.name != _queryRoleName)
        {
            // This answers a request for another player.
            _baseInfo = new();
            return;
        }

        (Need("Querying").Active, Need("MainInfo").Active) = (false, true);
        (Need("Nation1").Active, Need("Nation2").Active) = (role.nation == 1, role.nation == 2);
        Need<Text>("Name").Content = Text.Escape(role.name);
        BindTextFormat(Need<Text>("Lv"), "ViewOthersPanel_Level", role.level);
        Need<Text>("FightNum").Content = role.power.ToString("N0", CultureInfo.InvariantCulture);
        // The test avoids a division by zero when no maximum has arrived. The cast keeps the
        // fraction: 50 of 200 gives 0.25, where whole numbers would give 0.
        Need<Slider>("HpSlider").Value = role.maxHP == 0 ? 0 : (float)role.HP / role.maxHP;
        Need<Text>("HpNum").Content = string.Create(CultureInfo.InvariantCulture, $"{role.HP:N0} / {role.maxHP:N0}");
        foreach (var (node, text) in Attributes(role))
            Node.FindChild(node)!.GetComponent<Text>()!.Content = text;
        Need("MainInfo/CharacterPanel/Left/Top/BG_Title/Guild").Active = role.guildName.Length > 0;
        Need<Text>("MainInfo/CharacterPanel/Left/Top/BG_Title/Guild/Text").Content = Text.Escape(role.guildName);
        BindEquip();
        // The previous model goes in as lastInfo, and the callback keeps the new handle for the
        // next refresh and for OnClose.
        ModelUIFactory.CreateUIModel("RenderTextureModel_thirdRolePanel", Need<RawImage>("ModelTexture"), Need("ModelParent"),
            _baseInfo.mRoleModel,
            lastInfo: _model, callback: info => _model = info);
    }

    /// <summary>
    /// Pairs the path of each text node with what it shows. GaintDecHurtRate counts in hundredths
    /// of a percent, unlike the values given to Percent: 1250 shows as "12.5%". A path must exist
    /// in the layout, since the caller doesn't test the result of the search.
    /// </summary>
    private static IEnumerable<(string Node, string Text)> Attributes(RoleInfo role) =>
    [
        ("SNHNum", $"{role.STR}"), ("AgileNum", $"{role.AGL}"), ("PNYNum", $"{role.STA}"),
        ("ATKNum", $"{role.minATK}-{role.maxATK}"), ("DEFNum", $"{role.DEF}"), ("HITNum", Percent(role.HIT)),
        ("DodgeNum", Percent(role.DODGE)), ("CritNum", Percent(role.CRIT)), ("TenacityNum", Percent(role.CRITR)),
        ("GaintNum", $"{role.gaint}"), ("GaintDownNum", (role.GaintDecHurtRate / 100f).ToString(CultureInfo.InvariantCulture) + "%"),
        ("SuckBlood/BG/Num", Percent(role.SuckBlood)), ("VersoInjure/BG/Num", Percent(role.VersoInjure)),
        ("IncreaseInjure/BG/Num", Percent(role.IncreaseInjure)), ("ReduceInjure/BG/Num", Percent(role.ReduceInjure)),
        ("IncreaseBlood/BG/Num", Percent(role.IncreaseBlood)), ("ReduceCold/BG/Num", Percent(role.ReduceCold)),
        ("CritBaseHarm/BG/Num", Percent(role.CritBaseHarm)), ("IncreaseSkillLevel/BG/Num", $"{role.IncreaseSkillLevel}"),
    ];

    /// <summary>
    /// Fills the equipment slots. The old cells go back first, because the window can be refreshed
    /// for another player while still open.
    /// </summary>
    private void BindEquip()
    {
        NormalItem.Recycle(_equips);
        foreach (var (slot, piece) in _baseInfo.mRoleEquipments.Index())
        {
            // Slots count from 0 and alternate between the sides: 0, 2, 4 and 6 are on the left,
            // 1, 3, 5 and 7 on the right.
            string side = slot % 2 == 0 ? "Left/LeftGrid" : "Right/RightGrid";
            Node slotNode = Node.FindChild($"MainInfo/CharacterPanel/Left/Bottom/{side}/EquipEmpty{slot}")!;
            // The slot's own picture and its Kind mark are seen only while nothing is worn there.
            slotNode.GetComponent<Image>()!.Enabled = piece.itemInfo is null;
            slotNode.FindChild("Kind")!.Active = piece.itemInfo is null;
            if (piece.itemInfo is null)
                continue;
            NormalItem? cell = UIManager.LoadCommonUIs<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem);
            if (cell == null)
                continue;
            // Copied to a local, so the tip opened later uses the gender of the player this cell
            // was made for, even if _baseInfo has been replaced.
            int sex = _baseInfo.mRoleModel.gender;
            cell.Open(new NormalItem.NormalItemParam
            {
                itemInfo = piece.itemInfo,
                sex = sex,
                strengthLv = piece.strLevel,
                showStar = true,
                btnAction = () =>
                    UIManager.CreatePanel<EquipTipPanel>(tip => tip.ShowEquip(piece, EquipTipPanel.OPENTYPE.CHAT, compare: false, sex)),
            });
            cell.PutInto(slotNode);
            // A cell missing from this list would not be recycled.
            _equips.Add(cell);
        }
    }

    /// <summary>
    /// The mount has a node of its own, EquipEmpty9, apart from the equipment slots 0 to 7. An id
    /// without a skin, such as that of the initial empty item, hides the picture.
    /// </summary>
    private void RefreshMountInfo()
    {
        MountSkinClientTpl? skin = TemplateManager.GetTemplateData<MountSkinClientData>()?.GetMountSkinClient(
            _mountInfo.activeMountData.mountId);
        Need("MainInfo/CharacterPanel/Left/Bottom/Right/RightGrid/EquipEmpty9/ItemPic").Active = skin is not null;
        if (skin is not null)
            BindImage(Need<Image>("MainInfo/CharacterPanel/Left/Bottom/Right/RightGrid/EquipEmpty9/ItemPic"),
                ResourceDefine.IconItemPath + skin.Photo);
    }
}
