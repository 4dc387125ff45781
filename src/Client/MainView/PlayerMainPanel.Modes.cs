using Orrin.Client.Features.Guild;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Movement;
using Orrin.Client.Reddot;
using Orrin.Client.Resources;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView;

// The parts of the window that belong to some scenes: what they have from the start. Their features do the rest.
public partial class PlayerMainPanel
{
    private const string NightCity = "LeftBtnAni/NightCityMoudle";
    private const int WorldMonsters = 4;

    /// <summary>Rows and icons that end with the window.</summary>
    private static readonly string[] s_pools =
    [
        PoolManagerUtils.PoolKey.Prefab_CampBattleLeft, PoolManagerUtils.PoolKey.Prefab_AreaBattleLeft, PoolManagerUtils.PoolKey.Prefab_MeleeBattleLeft,
        PoolManagerUtils.PoolKey.Prefab_WorldBoss_RankInfo, PoolManagerUtils.PoolKey.Prefab_BorderPanel_RankInfo,
        PoolManagerUtils.PoolKey.Prefab_BossInfoPrefab, PoolManagerUtils.PoolKey.Prefab_CommenTeamItem, PoolManagerUtils.PoolKey.Prefab_PracticeBossItem,
        PoolManagerUtils.PoolKey.Prefab_TeamDps, PoolManagerUtils.PoolKey.Prefab_MiniMapPointItem, PoolManagerUtils.PoolKey.Prefab_NightCityFlagItem,
    ];

    /// <summary>The welfare that the server points at, and whether it does.</summary>
    public readonly Dictionary<ServerRedPointType, bool> redObjDic = [];

    public MinimapController? m_minimapController { get; private set; }

    /// <summary>Shows or hides for how long a dungeon stays open.</summary>
    public void SetSecretTimePartActive(bool isShown) => Need("SecretPanel/Top/Time").Active = isShown;

    /// <summary>Forgets the bosses of the world when their scene ends.</summary>
    public void CloseWorldBossPart() => TimerManager.Destroy("WorldBossCountDown");

    private void InitWorldBossPart()
    {
        BindButton(Need<Button>("WorldBossMoudle/Boss"), () => OnClickWorldMonsterBtn(0));
        for (int i = 1; i <= WorldMonsters; i++)
        {
            int monster = i;
            BindButton(Need<Button>($"WorldBossMoudle/Monster{i}"), () => OnClickWorldMonsterBtn(monster));
        }
    }

    private void InitSecretPanel() => BindObjs();

    private void InitNightCity()
    {
        BindButton(Need<Button>("DropFlagBtn"), () => UIManager.CreatePanel("NightCitySelectPanel"));
        PoolManagerUtils.CreatePrefabPool(PoolManagerUtils.PoolKey.Prefab_NightCityFlagItem, Need($"{NightCity}/BaseItem"), destory: true);
    }

    /// <summary>What the player hears of the auctions and the war of his guild.</summary>
    private void InitGuildWarHelp()
    {
        BindButton(Need<Button>("GuildAuctionTip/TeamTipBtn"), () =>
        {
            if (Role is not { } role)
                return;
            if (role.Get<GuildWars>().isAuctionBeyond)
            {
                SystemPrompt.ShowMsgBox(role.Get<GuildWars>().txtAuctionBeyondTitle, role.Get<GuildWars>().txtAuctionBeyond, sureText: "GuildOKTipsSure");
                role.Get<GuildWars>().isAuctionBeyond = Need("GuildAuctionTip").Active = false;
            }
            else if (role.Get<GuildWars>().IsInPlunderAuctionTime() || role.Get<GuildWars>().IsInCityAuctionTime())
            {
                GuildWars.RequireWarStateToday(role.server_fresh_time);
                role.Get<GuildWars>().IsRequestAuctionState = true;
            }
            else
            {
                ShowAuctionTip(false);
                Tell("GuildAuctionTipTimeOut");
            }
        });
        BindButton(Need<Button>("GuildWarTip/TeamTipBtn"), () =>
        {
            if (Role is not { } role)
                return;
            GuildWars.RequireWarStateToday(role.server_fresh_time);
            role.Get<GuildWars>().IsRequestWarState = true;
        });
        BindButton(Need<Button>("GuildAuctionRequestTip/TeamTipBtn"), () =>
        {
            if (Role is { } role && (role.Get<GuildWars>().IsInPlunderAuctionTime() || role.Get<GuildWars>().IsInCityAuctionTime()))
            {
                role.Get<GuildWars>().AuctionRequestList();
                return;
            }

            Need("GuildAuctionRequestTip").Active = false;
            Tell("GuildWarRequestTipTimeOut");
        });
    }

    private void InitPracticeBoss() => PoolManagerUtils.CreatePrefabPool(PoolManagerUtils.PoolKey.Prefab_PracticeBossItem, Need("PracticeBossPrefab"));

    private void InitGuildPanel()
    {
        BindButton(Need<Button>("ApplyGuild/ApplyGuildImage/ApplyGuildBtn"), () => SystemPrompt.ShowMsgBox(
            "UI_Tips", TextManager.GetString("GuildPanel_ApplyApply"), PromptType.Style.CANCEL_OK, static _ => UIManager.CreatePanel("GuildListPanel")));
        BindButton(Need<Button>("GuildPanel/BtnRewardDancer"), OnClickDancerAawrdBtn);
        BindButton(Need<Button>("GuildPanel/Btns/bg/DataBtn"), OnClickDemageRankToggle);
        BindButton(Need<Button>("GuildGroup/GuideDrink"), OnClickGuideDrinkBtn);
        BindButton(Need<Button>("GuildGroup/GuideDancer"), OnClickGuideDrinkBtn);
        BindButton(Need<Button>("GuildGroup/GuideBoss"), OnClickGuideBossBtn);
        BindButton(Need<Button>("GuildGroup/GuideKidnap"), () =>
        {
            HangUpManager.CloseHangup();
            Role?.Get<GuildLife>().FindRoadGuildKidnapper();
        });
        BindButton(Need<Button>("GuildGroup/GuideHunt"), () =>
        {
            HangUpManager.CloseHangup();
            UIManager.CreatePanel("NightCitySelectItemPanel");
        });
    }

    private void InitMiniMap() => m_minimapController = new();

    private void CloseMiniMap() => m_minimapController?.OnDispose();

    private void OnChangeSceneMiniMapUpdate()
    {
        if (m_minimapController is not { } map)
            return;
        map.OnDispose();
        map.InitController(Node, MapConfigManager.GetSceneIDComparisionData(GameSceneManager.sceneID));
        map.Active = true;
    }

    private void IniWelfareRedPoint()
    {
        redObjDic[ServerRedPointType.NEW_NOTIFY_MONTHSIGN] = redObjDic[ServerRedPointType.NEW_NOTIFY_ACTIVITY] = false;
        ServerRedPointManager.RedPointRegist(ShowRedPointCallBack);
    }
}
