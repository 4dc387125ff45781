using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Partners;

/// <summary>A success that the partner window presents.</summary>
public enum PartnerShowType
{
    Active = 0,
    Star = 1,
    Step = 2,
    Awake = 3,
    AwakeWeapon = 4,
}

// The server's answers. A partner's new values don't come with them, but as properties.
public sealed partial class Companions
{
    private const int LevelSound = 132;
    private const int StepSound = 133;

    private static bool s_isSearchingGifts;
    private static string s_improvingPartner = "";
    private static int s_previousWeaponLevel = int.MaxValue;

    /// <summary>Raised for each success in <see cref="PartnerShowType"/>, with the id of a new talent or an empty text.</summary>
    public Listeners<(PartnerShowType Type, string PartnerId, string Gift)> Improved { get; } = new();

    /// <summary>Raised with the seconds for which the player has waited for the next skill point.</summary>
    public Listeners<long> SkillPointTime { get; } = new();

    /// <summary>Raised when found talents have arrived, were kept or were discarded.</summary>
    public Listeners<GiftNews> GiftSearchChanged { get; } = new();

    /// <summary>Found talents, until the player keeps or discards them. They stay when the scene changes.</summary>
    public (string PartnerId, string[] Gifts)? FoundGifts
    {
        get => Session.Get<Finds>().Gifts;
        private set => Session.Get<Finds>().Gifts = value;
    }

    private sealed class Finds
    {
        public (string PartnerId, string[] Gifts)? Gifts { get; set; }
    }

    /// <summary>There are no found talents to decide about.</summary>
    public bool giftBaptizeSaveed => FoundGifts is null;

    private void OnPartnerMessageCallback(MessageValues message)
    {
        switch ((SCPartnerMsg)message.Int())
        {
            case SCPartnerMsg.ACTIVATE_PET_SUCCEED:
                Improved.Raise((PartnerShowType.Active, s_improvingPartner, ""));
                break;
            case SCPartnerMsg.RISE_PET_LEVEL_SUCCEED:
                SoundControl.PlayUIAudio(LevelSound);
                ShowNotice("PartnerErrorLevelUpSuccess");
                break;
            case SCPartnerMsg.RISE_PET_STAR_SUCCEED:
                SoundControl.PlayUIAudio(LevelSound);
                Improved.Raise((PartnerShowType.Star, s_improvingPartner, ""));
                break;
            case SCPartnerMsg.RISE_PET_STEP_SUCCEED:
                SoundControl.PlayUIAudio(StepSound);
                Improved.Raise((PartnerShowType.Step, s_improvingPartner, message.Skip().HasMore ? message.Text() : ""));
                break;
            case SCPartnerMsg.PET_RISE_SKILL_SUCCEED:
                ShowNotice("PartnerErrorSkillUpSuccess");
                break;
            case SCPartnerMsg.PET_SKILL_POINT_TIMER:
                SkillPointTime.Raise(message.Long());
                break;
            case SCPartnerMsg.PET_CLEAR_CD_SUCCEED:
                ShowNotice("RolePanel_FightClear");
                break;
            case SCPartnerMsg.PET_JOUST_SUCCESS_REWARD:
                ShowJoustAward(message.Int(), message.HasMore ? message.Text() : "", message.HasMore ? message.Int() : 0);
                break;
            case SCPartnerMsg.PET_AWAKEN_SUCCESS:
                Improved.Raise((PartnerShowType.Awake, s_improvingPartner, ""));
                break;
            case SCPartnerMsg.PET_AWAKEN_WEAPON_UPGRADE_SUCCESS:
                Improved.Raise((PartnerShowType.AwakeWeapon, s_improvingPartner, ""));
                break;
            case SCPartnerMsg.PET_TALENT_GRASP_SHOW_SAVE_PANEL:
                OnGiftBaptizeSuccess(message.Text(), message.Text());
                break;
            case SCPartnerMsg.PET_TALENT_GRASP_CANCEL:
                FoundGifts = null;
                GiftSearchChanged.Raise(GiftNews.Discarded);
                break;
            case SCPartnerMsg.PET_TALENT_GRASP_SAVE_SUCCESS:
                FoundGifts = null;
                GiftSearchChanged.Raise(GiftNews.Kept);
                break;
            case SCPartnerMsg.PET_TALENT_PET_REST_CD:
                OnPartnerStateCDChange(message.Int());
                break;
        }
    }

    /// <summary>Opens the window after a search. The server also sends found talents later, until the player has decided.</summary>
    private void OnGiftBaptizeSuccess(string partnerID, string gifts)
    {
        FoundGifts = (partnerID, gifts.Split(',', StringSplitOptions.RemoveEmptyEntries));
        GiftSearchChanged.Raise(GiftNews.Found);
        if (s_isSearchingGifts && UIManager.GetPanelScript<PartnerPanel>()?.IsShow() != true)
            UIManager.CreatePanel<PartnerPanel>(window => window.ShowFoundGifts());
        s_isSearchingGifts = false;
    }

    private static void ShowJoustAward(int friendship, string item, int count)
    {
        string award = $"{GameConfigManager.GetStrVal("PartnerFriendValue")}:{friendship}" + (count < 1 ? "" : $",{item}:{count}");
        TaskAwardPanel.Show(AwardManager.ConvertToList(award), TaskAwardPanel.AwardType.getAward);
    }

    private static void ShowNotice(string key) => SystemText.ShowNoneSystemText(TextManager.GetUIString(key), true);
}

/// <summary>What has happened to found talents.</summary>
public enum GiftNews
{
    Found,
    Kept,
    Discarded,
}
