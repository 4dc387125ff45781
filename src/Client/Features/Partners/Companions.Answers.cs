using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Partners;

/// <summary>What has become of a partner.</summary>
public enum PartnerShowType
{
    Active = 0,
    Star = 1,
    Step = 2,
    Awake = 3,
    AwakeWeapon = 4,
}

// What the server answers. What a partner has become comes with his properties; these only tell that it went well.
public sealed partial class Companions
{
    private const int LevelSound = 132;
    private const int StepSound = 133;

    private static bool s_seeksGifts;
    private static string s_improving = "";
    private static int s_weaponBefore = int.MaxValue;

    /// <summary>A partner has become better, and may have found a talent by it: its id, or an empty text.</summary>
    public Listeners<(PartnerShowType Type, string PartnerId, string Gift)> Improved { get; } = new();

    /// <summary>Told how long ago the last skill point came, in seconds.</summary>
    public Listeners<long> SkillPointTime { get; } = new();

    /// <summary>Talents were found, kept or forgotten.</summary>
    public Listeners<GiftNews> GiftsSought { get; } = new();

    /// <summary>Talents that were found and paid for, until the player has decided about them. They outlast a change of scenes.</summary>
    public (string PartnerId, string[] Gifts)? FoundGifts
    {
        get => Session.Get<Finds>().Gifts;
        private set => Session.Get<Finds>().Gifts = value;
    }

    private sealed class Finds
    {
        public (string PartnerId, string[] Gifts)? Gifts { get; set; }
    }

    /// <summary>Nothing waits for the player's decision.</summary>
    public bool giftBaptizeSaveed => FoundGifts is null;

    private void OnPartnerMessageCallback(MessageValues read)
    {
        switch ((SCPartnerMsg)read.Int())
        {
            case SCPartnerMsg.ACTIVATE_PET_SUCCEED:
                Improved.Raise((PartnerShowType.Active, s_improving, ""));
                break;
            case SCPartnerMsg.RISE_PET_LEVEL_SUCCEED:
                SoundControl.PlayUIAudio(LevelSound);
                Tell("PartnerErrorLevelUpSuccess");
                break;
            case SCPartnerMsg.RISE_PET_STAR_SUCCEED:
                SoundControl.PlayUIAudio(LevelSound);
                Improved.Raise((PartnerShowType.Star, s_improving, ""));
                break;
            case SCPartnerMsg.RISE_PET_STEP_SUCCEED:
                SoundControl.PlayUIAudio(StepSound);
                Improved.Raise((PartnerShowType.Step, s_improving, read.Skip().HasMore ? read.Text() : ""));
                break;
            case SCPartnerMsg.PET_RISE_SKILL_SUCCEED:
                Tell("PartnerErrorSkillUpSuccess");
                break;
            case SCPartnerMsg.PET_SKILL_POINT_TIMER:
                SkillPointTime.Raise(read.Long());
                break;
            case SCPartnerMsg.PET_CLEAR_CD_SUCCEED:
                Tell("RolePanel_FightClear");
                break;
            case SCPartnerMsg.PET_JOUST_SUCCESS_REWARD:
                ShowJoustReward(read.Int(), read.HasMore ? read.Text() : "", read.HasMore ? read.Int() : 0);
                break;
            case SCPartnerMsg.PET_AWAKEN_SUCCESS:
                Improved.Raise((PartnerShowType.Awake, s_improving, ""));
                break;
            case SCPartnerMsg.PET_AWAKEN_WEAPON_UPGRADE_SUCCESS:
                Improved.Raise((PartnerShowType.AwakeWeapon, s_improving, ""));
                break;
            case SCPartnerMsg.PET_TALENT_GRASP_SHOW_SAVE_PANEL:
                OnGiftBaptizeSuccess(read.Text(), read.Text());
                break;
            case SCPartnerMsg.PET_TALENT_GRASP_CANCEL:
                FoundGifts = null;
                GiftsSought.Raise(GiftNews.Forgotten);
                break;
            case SCPartnerMsg.PET_TALENT_GRASP_SAVE_SUCCESS:
                FoundGifts = null;
                GiftsSought.Raise(GiftNews.Kept);
                break;
            case SCPartnerMsg.PET_TALENT_PET_REST_CD:
                OnPartnerStateCDChange(read.Int());
                break;
        }
    }

    /// <summary>What the player has just sought opens its window. Of what still waits for him, the server only reminds him.</summary>
    private void OnGiftBaptizeSuccess(string partnerID, string gifts)
    {
        FoundGifts = (partnerID, gifts.Split(',', StringSplitOptions.RemoveEmptyEntries));
        GiftsSought.Raise(GiftNews.Found);
        if (s_seeksGifts && UIManager.GetPanelScript<PartnerPanel>()?.IsShow() != true)
            UIManager.CreatePanel<PartnerPanel>(window => window.ShowFoundGifts());
        s_seeksGifts = false;
    }

    private static void ShowJoustReward(int friendship, string item, int count)
    {
        string award = $"{GameConfigManager.GetStrVal("PartnerFriendValue")}:{friendship}" + (count < 1 ? "" : $",{item}:{count}");
        TaskAwardPanel.Show(AwardManager.ConvertToList(award), TaskAwardPanel.AwardType.getAward);
    }

    private static void Tell(string key) => SystemText.ShowNoneSystemText(TextManager.GetUIString(key), true);
}

/// <summary>What happened to talents that were sought.</summary>
public enum GiftNews
{
    Found,
    Kept,
    Forgotten,
}
