/*
 * Shows who holds which position in the night cities, and lets the master plant or recall flags.
 * Two sources feed it: sceneFlagDic gives the owners of the positions on the map, guildFlagDic the
 * state of the guild's own two slots. The chosen position and the chosen slot are held in fields,
 * and ShowPlanting combines both to decide whether planting is possible, so it runs after a change
 * of either. OnRole subscribes and draws before it requests fresh data.
 */
using Orrin.Client.Features.Guild;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.GuildWar;

/// <summary>
/// The map of a night city with the positions for flags and their owners. The master places and removes the guild's two flags here.
/// </summary>
public sealed class NightCitySelectPanel : PanelLogic
{
    /// <summary>
    /// The slots 0 and 1 are also the keys in guildFlagDic and part of the node names, such as
    /// Flag0/State.
    /// </summary>
    private const int FlagCount = 2;
    private const float PlantingSeconds = 2;

    private NodeCopies? _points;
    private NodeCopies? _scenes;

    private int _curSelectFlag;
    private int _sceneID;
    /// <summary>
    /// Null if the city has no positions. The details are hidden then, and PlantFlag does nothing.
    /// </summary>
    private TplNightCityPoint? _chosenPoint;

    private static GuildFlags Flags => ObjectManager.mRole!.Get<GuildFlags>();

    private static bool IsMaster => ObjectManager.mRole is { miGuildPosition: 0 } role && role.IsJionGuild();

    protected override void OnInit()
    {
        _points = new(Need("Point"), Need("Map"));
        _scenes = new(Need("Scene"), Need("Scenes"));
        BindButton("CloseBtn", HideSelf);
        BindButton("PlantBtn", PlantFlag);
        for (int i = 0; i < FlagCount; i++)
        {
            // The handlers run after the loop, when i is already 2. The copy keeps each button on
            // its own slot.
            int slot = i;
            BindButton(Need<Button>($"Flag{slot}"), () => SetSelectFlag(slot), ButtonAniType.none);
            BindButton(Need<Button>($"Flag{slot}/TakeBack"), () => SystemPrompt.ShowMsgBox(
                strContent: TextManager.GetUIString("RetreatFlagTip"), style: PromptType.Style.CANCEL_OK,
                funOk: _ => GuildFlags.RecycleFlag(slot), owner: this));
        }
    }

    protected override void OnRole(CRoleObject role)
    {
        var flags = role.Get<GuildFlags>();
        flags.SceneFlagCallBack.Add(this, _ => ShowPoints());
        flags.ncGuildFlagCallBack.Add(this, _ => ShowFlags());
        // A recalled flag also frees a position on the map, and those owners come from the other
        // request, so they are asked for again.
        flags.RetreatFlagCallBack.Add(this, static _ => GuildFlags.QuerySceneFlag());
        role.Changes(ObjPropDefine.PropGuildPosition).Add(this, _ => ShowFlags());
        ShowSceneList();
        ShowFlags();
        GuildFlags.QueryGuildFlag();
        GuildFlags.QuerySceneFlag();
    }

    private void ShowSceneList()
    {
        int[] cities = [.. TemplateManager.GetTemplateData<NightCityPointData>()?.GetScenePointDic().Keys ?? Enumerable.Empty<int>()];
        _scenes!.Show(cities, (tab, city) =>
        {
            tab.Find("Text")!.GetComponent<Text>()!.Content = MapConfigManager.GetNationNameAndSceneNameBySceneId(city) ?? "";
            BindButton(tab.GetComponent<Button>(), () => ShowScenePointInfo(city), ButtonAniType.none);
        });
        // Starts with the city where the role is, or else the one that suits its level. If neither
        // is in the list, the first city is opened, and with an empty list none.
        int ownCity = GameSceneManager.bInNightCity()
            ? GameSceneManager.sceneID
            : TemplateManager.GetTemplateData<SceneClientData>()?.GetSuitScene(ObjectManager.mRole?.mLevel ?? 0) ?? 0;
        if (cities.Length > 0)
            ShowScenePointInfo(cities.Contains(ownCity) ? ownCity : cities[0]);
    }

    private void ShowScenePointInfo(int scene)
    {
        _sceneID = scene;
        // The choice belongs to the old city, so it moves to the new city's first position.
        _chosenPoint = TemplateManager.GetTemplateData<NightCityPointData>()!.GetScenePointList(scene).FirstOrDefault();
        // Tabs are matched to cities by order alone. This works because ShowSceneList filled them
        // from the keys of the same dictionary.
        int index = 0;
        foreach (int city in TemplateManager.GetTemplateData<NightCityPointData>()!.GetScenePointDic().Keys)
            _scenes!.All[index++].GetComponent<Button>()!.IsChosen = city == scene;
        if (MapConfigManager.GetSceneIDComparisionData(scene) is { } map)
            BindImage(Need<Image>("Map"), ResourceDefine.MapTexPath + "Regionmap/" + map.RegionId);
        ShowPoints();
    }

    private void ShowPoints()
    {
        // Without a projection positions can't be placed on the map, so no marks are drawn. The
        // callback can therefore use it without a check.
        var projection = MapProjection.Of(_sceneID);
        _points!.Show(projection is null ? [] : TemplateManager.GetTemplateData<NightCityPointData>()!.GetScenePointList(_sceneID),
            (mark, point) =>
            {
                mark.Area!.AnchoredPosition = projection!.ToMap(point.flagPos);
                mark.Find("Text")!.GetComponent<Text>()!.Content = $"{point.Index}";
                // Three looks: role0 for a free position, role1 for one of the player's own guild,
                // role4 for one of another guild.
                mark.Find("Icon")!.GetComponent<UISprite>()!.spriteName = OwnerOf(point) is not { } owner ? "role0"
                    : owner == ObjectManager.mRole?.GuildName ? "role1"
                    : "role4";
                mark.Find("Chosen")!.Active = point == _chosenPoint;
                BindButton(mark.GetComponent<Button>(), () =>
                {
                    _chosenPoint = point;
                    // All marks are redrawn, because the old choice must lose its highlight as the
                    // new one gains it. ShowPoints also refreshes the details.
                    ShowPoints();
                }, ButtonAniType.none);
            });
        ShowPointInfo();
    }

    /// <summary>
    /// Null means that no guild is recorded for the position, which both the map and ShowPlanting
    /// take as free.
    /// </summary>
    private static string? OwnerOf(TplNightCityPoint point) => Flags.sceneFlagDic.GetValueOrDefault(point.ID)?.guildName;

    private void ShowPointInfo()
    {
        Need("About").Active = _chosenPoint != null;
        if (_chosenPoint is not { } point)
            return;
        BindTextFormat(Need<Text>("PointName"), "NightCity_PointIndex", point.Index);
        Need<Text>("Holder").Content = OwnerOf(point) is { } owner ? Text.Escape(owner) : TextManager.GetUIString("NightCityOccGuild");
        Need<Text>("Monsters").Content = point.MonsterLevel;
        ShowPlanting();
    }

    /// <summary>
    /// A flag that is already placed, or has a cooldown, can't be planted. The player must see that before walking there.
    /// </summary>
    private void ShowPlanting() =>
        Need<Button>("PlantBtn").Usable = _chosenPoint is { } point && OwnerOf(point) is null && IsFree(_curSelectFlag);

    /// <summary>
    /// A slot is free if nothing is known of it, or if it has neither a position nor a cooldown.
    /// With no position but a cooldown of 245 it isn't free.
    /// </summary>
    private static bool IsFree(int slot) => Flags.guildFlagDic.GetValueOrDefault(slot) is null or { Point: null, coolDowm: 0 };

    private void ShowFlags()
    {
        for (int slot = 0; slot < FlagCount; slot++)
        {
            var flag = Flags.guildFlagDic.GetValueOrDefault(slot);
            Need<Text>($"Flag{slot}/Name").Content = TextManager.GetUIString($"NightCity_FlagName{slot}");
            Need($"Flag{slot}/TakeBack").Active = flag?.Point != null && IsMaster;
            var state = Need<Text>($"Flag{slot}/State");
            // Stopped before the text is set, as a countdown from an earlier drawing would
            // overwrite it.
            CountDown.Stop(state);
            state.Content = flag?.Point is { } point ? NightCities.Describe(point) : TextManager.GetUIString("NightCityFlag_CanDrop");
            // Only a flag that is off the map and has a cooldown counts down. ShowFlags runs at
            // the end, so that the text and the planting button are worked out again.
            if (flag is { Point: null, coolDowm: > 0 })
                CountDown.Start(state, flag.coolDowm, static left => UtilTools.FormatWith(TextManager.GetUIString("NightCityFlag_Rests"),
                    UtilTools.ConvertSecsToMinute(left)), ShowFlags);
        }
        Need("PlantBtn").Active = IsMaster;
        Need("OnlyMaster").Active = !IsMaster;
        // Slot 0 is chosen unless it is taken or resting while slot 1 is free. If neither is free
        // the choice is 0, and ShowPlanting disables the button.
        SetSelectFlag(!IsFree(0) && IsFree(1) ? 1 : 0);
    }

    private void SetSelectFlag(int slot)
    {
        _curSelectFlag = slot;
        for (int i = 0; i < FlagCount; i++)
            Need($"Flag{i}/Chosen").Active = i == slot;
        ShowPlanting();
    }

    /// <summary>The window closes before the flag is planted, so the action gets a copy of the selection.</summary>
    private void PlantFlag()
    {
        if (_chosenPoint is not { } point)
            return;
        int slot = _curSelectFlag;
        // On arrival a progress bar runs for PlantingSeconds, and only its end sends the position
        // and slot to the server. If the level is too low no walk starts, and the panel stays open
        // for another choice.
        if (!NightCities.WalkToFlag(point, () => PlayerMainPanel.Get<TransferBar>()?.ShowTransferSlider(
            () => GuildFlags.DropFlagPos(point.ID, slot), PlayerMainPanel.TransformIconType.DROPFLAG, PlantingSeconds)))
            return;
        HideSelf();
        UIManager.HidePanel(UIManager.GetPanelScript<GuildPanel>());
    }
}
