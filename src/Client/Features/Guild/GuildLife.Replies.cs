/*
 * Receives the server's guild messages, stores what they bring and passes the news on.
 * HandleReplies registers the readers group by group; when a message arrives, its reader takes the
 * values in the order in which they were sent, updates guildInfo or one of the dictionaries where
 * needed, and raises an event, shows a notice or adds a chat line. State is written before the
 * event is raised, so a listener that gets the GuildLife can read the new values from it. Where a
 * message brings only a result, several readers send a new request and leave the update to its
 * reply. MessageValues works like a cursor: dropping or reordering one read shifts the values
 * after it.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine.SCGuildMsg;

namespace Orrin.Client.Features.Guild;

// The server's replies and messages about guilds, and the events that they raise.
public sealed partial class GuildLife
{
    private const string LinkColour = "#0036FF";
    /// <summary>
    /// Identifies the question to SystemPrompt and isn't the text that the player sees. It has to
    /// stay the same for each invitation, or a new one wouldn't replace the last.
    /// </summary>
    private const string InvitationQuestion = "guild invitation";

    // Finding a guild
    public readonly Listeners<GuildAnswer> createGuildCallBack = new();
    public readonly Listeners<List<GuildListUnit>> searchGuildCallBack = new();

    /// <summary>The names of several guilds are separated by semicolons.</summary>
    public readonly Listeners<GuildAnswer> applyJoinGuildCallBack = new();
    /// <summary>
    /// Answers the withdrawal of an application (SC_GUILD_CANCEL_APPLY). Leaving a guild is
    /// reported by quitGuildSuccessCallBack instead.
    /// </summary>
    public readonly Listeners<GuildAnswer> applyQuitGuildCallBack = new();

    /// <summary>A page of the list of all guilds.</summary>
    public readonly Listeners<List<GuildListUnit>> guildListItemAddCallbBack = new();
    public readonly Listeners<(int Icon, string ShortName)> guildSysmbolCallback = new();
    public readonly Listeners<ThirdGuildInfo> guildThirdInfoCallback = new();

    // The guild itself
    public readonly Listeners<GuildLife> guildInfoCallBack = new();
    /// <summary>
    /// Like the other events that carry a GuildLife, it passes this object and not the changed
    /// values, which listeners read from guildInfo or the dictionaries.
    /// </summary>
    public readonly Listeners<GuildLife> guildSetInfoCallBack = new();
    public readonly Listeners<GuildLife> guildNumInfoCallBack = new();
    public readonly Listeners<GuildLife> guildNumBuyInfoCallBack = new();
    public readonly Listeners<GuildLife> guildTreatureCallBack = new();
    public readonly Listeners<GuildLife> guildBuildInfoCallBack = new();
    /// <summary>
    /// Raised once the new level is stored, and only if the building was already known.
    /// </summary>
    public readonly Listeners<GuildBuildingType> guildBuildLevelUpCallback = new();

    /// <summary>The members who have asked for a building's upgrade.</summary>
    public readonly Listeners<List<string>> guildPettionCallback = new();
    public readonly Listeners<GuildAnswer> guildNoticeModifyCallBack = new();
    public readonly Listeners<GuildAnswer> guildDeclarationCallBack = new();
    public readonly Listeners<GuildAnswer> quitGuildSuccessCallBack = new();
    public readonly Listeners<List<GuildLogUnit>> guildLogCallBack = new();

    // Members
    public readonly Listeners<List<GuildMemberUnit>> guildMemberInfoCallBack = new();
    /// <summary>
    /// Raised for failures too. After a success, guildInfo.num and fireCount have already been
    /// adjusted.
    /// </summary>
    public readonly Listeners<GuildAnswer> guildFireMemberCallBack = new();
    /// <summary>
    /// Shared by SC_GUILD_PROMOTION and SC_GUILD_DEMOTION, so a listener is called for both.
    /// </summary>
    public readonly Listeners<GuildAnswer> guildMemberUpAndDownPositionCallBack = new();
    public readonly Listeners<GuildAnswer> guildCaptainTransferCallBack = new();
    public readonly Listeners<List<GuildApplyMemberUnit>> guildApplyerListCallBack = new();

    /// <summary>The new member, or null if the applicant couldn't be accepted.</summary>
    public readonly Listeners<GuildMemberUnit?> guildAcceptApplyerCallBack = new();
    public readonly Listeners<GuildAnswer> guildRefuseApplyerCallBack = new();

    /// <summary>1 if the player is an officer and there are open applications.</summary>
    public readonly Listeners<int> guildRedPointApplyCallBack = new();
    public readonly Listeners<int> guildRedPointBossDonateCallBack = new();

    /// <summary>The state of the vote to impeach the master.</summary>
    public readonly Listeners<GuildImpeachUnit> guildResponseImpeachInfoCallBack = new();

    // Shop, skills and gifts
    public readonly Listeners<List<GuildShopUnit>> guildShopListCallBack = new();

    /// <summary>The bought item and how many of it may still be bought, or null if the purchase failed.</summary>
    public readonly Listeners<GuildShopUnit?> guildBuyShopItemCallBack = new();
    public readonly Listeners<List<string>> guildTShopListCallBack = new();
    public readonly Listeners<GuildLife> guildSkillListCallBack = new();
    /// <summary>
    /// Raised only if the server reports success and the skill is in the list that was loaded
    /// before.
    /// </summary>
    public readonly Listeners<GuildLife> guildSkillLevelUpCallback = new();
    public readonly Listeners<GuildBonus> guildBonusCallBack = new();
    public readonly Listeners<(int, int)> guildWelfareCallBack = new();

    // These carry all values of the message, of which the first is its type.
    public readonly Listeners<ValueList> guildDonateLogCallBack = new();
    public readonly Listeners<ValueList> guildImpeachStateInfoCallBack = new();
    public readonly Listeners<ValueList> guildOpenImpeachSuccessCallBack = new();
    public readonly Listeners<ValueList> guildUndoImpeachSuccessCallBack = new();
    public readonly Listeners<ValueList> guildResponseImpeachRepeatCallBack = new();
    public readonly Listeners<ValueList> guildResponseImpeachSuccessCallBack = new();

    /// <summary>
    /// Every guild message arrives through the same callback and is told apart by its type. The
    /// type has been consumed when the reader starts, so its first read gives the first value after
    /// it.
    /// </summary>
    private static void On(MessageDefine.SCGuildMsg message, Action<MessageValues> read) =>
        Handle(CallbackDefine.SERVER_CUSTOMMSG_GUILD, message, read);

    /// <summary>
    /// For messages that hold just an answer and change nothing here. The lambda's parameter hides
    /// the outer one: outside it, message is the type, inside it, the received values.
    /// </summary>
    private static void On(MessageDefine.SCGuildMsg message, Listeners<GuildAnswer> listeners) =>
        On(message, message => listeners.Raise(GuildAnswer.Read(message)));

    /// <summary>
    /// Hands over the whole list whatever the cursor's position, so these listeners have to count
    /// the type as value 0.
    /// </summary>
    private static void On(MessageDefine.SCGuildMsg message, Listeners<ValueList> listeners) =>
        On(message, message => listeners.Raise(message.All));

    private void HandleReplies()
    {
        HandleSearchReplies();
        HandleGuildReplies();
        HandleMemberReplies();
        HandleGiftReplies();
        HandleImpeachmentReplies();
    }

    private void HandleSearchReplies()
    {
        // This callback isn't a custom guild message with a type, so it is registered with Handle
        // directly and its leading value has to be skipped by hand.
        Handle(CallbackDefine.SERVER_CUSTOMMSG_VIRTUALREC_ADD, message =>
        {
            message.Skip();
            var guilds = new List<GuildListUnit>();
            // GetCount includes the skipped value, hence the 1. The division rounds down, so an
            // incomplete last record isn't read: if a guild took 5 values, a message of 13 would
            // give (13 - 1) / 5 = 2 guilds and leave two values over.
            for (int left = (message.All.GetCount() - 1) / GuildListUnit.ValueCount; left > 0; left--)
                guilds.Add(GuildListUnit.Read(message));
            guildListItemAddCallbBack.Raise(guilds);
        });
        On(SC_GUILD_CREATE_RESULT, createGuildCallBack);
        On(SC_GUILD_SEARCH_RESULT, message => searchGuildCallBack.Raise(message.List(() => GuildListUnit.Read(message))));
        On(SC_GUILD_APPLY_RESULT, applyJoinGuildCallBack);
        On(SC_GUILD_CANCEL_APPLY, applyQuitGuildCallBack);
        // The tuple's parts are evaluated from left to right, so the icon is read before the short
        // name, as sent.
        On(SC_GUILD_GUILD_SYSMBOL, message => guildSysmbolCallback.Raise((message.Int(), message.WideText())));
        On(SC_GUILD_OTHER_GUILD_INFO, message => guildThirdInfoCallback.Raise(ThirdGuildInfo.Read(message)));
        // Arguments are evaluated in the order written here, even when named. Swapping them would
        // swap the inviter and the guild.
        On(SC_GUILD_INVITE_JOIN_GUILD, message => ShowInvitation(inviter: message.WideText(), guild: message.WideText()));
        On(SC_GUILD_CREATED_BORADCAST, static message =>
        {
            // The value between the two names isn't used, but has to be skipped to reach the
            // master's name.
            string guild = message.WideText(), master = message.Skip().WideText();
            // The nation comes last in the message but first in the text, so it is read here,
            // after both names. A nation of 2 uses the text "Nation2". AddLink fills in these
            // values first and only then appends "{0}", which leaves that placeholder for
            // ChatModule to put the link in.
            AddLink(
                ChatType.World, UrlType.Link, "GuildListPanel", "ChatPanelUrl_Guild", "ChatPanelNotice_GuildCreated",
                TextManager.GetUIString($"Nation{message.Int()}"), Text.Escape(guild), Text.Escape(master));
        });
    }

    private void HandleGuildReplies()
    {
        On(SC_GUILD_GUILD_INFO, SetGuildInfo);
        On(SC_GUILD_SET_INFO, SetGuildSetInfo);
        On(SC_GUILD_GUILD_NUM_INFO, SetGuildNumInfo);
        On(SC_GUILD_BUILDING_INFO, SetGuildBuildInfo);
        On(SS_GUILD_BUILDING_LEVEL_UP, OnBuildingResult);
        On(SC_GUILD_BUILDING_LVUP_BROADCAST, message => OnGuildBuildLvup((GuildBuildingType)message.Int(), message.Int()));
        // Each entry starts with a value that isn't used, so the skip belongs inside the list's
        // reader and not before it.
        On(SC_GUILD_GET_PETTION_LIST, message => guildPettionCallback.Raise(message.List(() => message.Skip().WideText())));
        On(SS_GUILD_NUM_BUY, message => ShowResult((GuildBuyErr)message.Skip().Int(), RequestResources));
        On(SC_GUILD_NUM_BUY_RECORD, message => SetGuildNumCountInfo(message.List(() => ((GuildNumType)message.Int(), message.Int()))));
        On(SC_GUILD_RARE_TREASURE_LIST, message => SetGuildTreasureInfo(message.List(() =>
            ((GuildRareTreasureType)message.Int(), message.Int()))));
        On(SC_GUILD_USE_GUILD_RARE_TREASURE, static message =>
        {
            // A failure's enum name is the key of its notice. Success shows no notice, but reloads
            // the guild and its treasures, because the message brings nothing but the result.
            if ((GuildUserRareTreasureRet)message.Int() is var result
                && result != GuildUserRareTreasureRet.GUILD_USER_RARE_TREASURE_RET_SUCCESS)
            {
                ShowNotice($"{result}");
                return;
            }
            OnLogicQueryGuildInfo();
            OnLogicUseGuildTreatureList();
        });
        On(SS_GUILD_CHANGE_GUILD_SYSMBOL, message =>
        {
            // Results other than 1 are dropped without a notice.
            if (message.Int() != 1)
                return;
            RequestResources();
            ShowNotice("GuildModiShortNameSucc");
        });
        On(SC_GUILD_NOTICE_RESULT, message => OnTextChanged(message, guildNoticeModifyCallBack, text => guildInfo.Announcement = text));
        On(SC_GUILD_DECLARATION_RESULT, message => OnTextChanged(message, guildDeclarationCallBack, text => guildInfo.declaration = text));
        On(SC_GUILD_DECLARATION_BROADCAST, static message =>
            SendToGuildChat(UtilTools.FormatWith(TextManager.GetSysString("GuildNoticeModi"), Text.Escape(message.WideText()))));
        On(SC_GUILD_QUIT_RESULT, quitGuildSuccessCallBack);
        On(SC_GUILD_LOG,
            message => guildLogCallBack.Raise(message.List(() =>
                new GuildLogUnit((GuildLogType)message.Int(), message.Long(), message.WideText()))));
        On(SC_GUILD_LOG_DONATE, guildDonateLogCallBack);
    }

    private void HandleMemberReplies()
    {
        // Two leading values are skipped before the members.
        On(SC_GUILD_MEMBER_LIST, message =>
        {
            message.Skip().Skip();
            var members = message.List(() => GuildMemberUnit.Read(message));
            // An empty list doesn't reset the stored number of members to 0, but listeners still
            // get it and can clear their view.
            if (members.Count > 0)
                guildInfo.num = members.Count;
            guildMemberInfoCallBack.Raise(members);
        });
        On(SC_GUILD_FIRE_RESULT, message =>
        {
            var answer = GuildAnswer.Read(message);
            // The answer brings no new totals, so they are counted here: 30 members and 2
            // dismissals become 29 and 3. A refused dismissal changes neither.
            if (answer.IsDone)
                (guildInfo.num, guildInfo.fireCount) = (guildInfo.num - 1, guildInfo.fireCount + 1);
            guildFireMemberCallBack.Raise(answer);
        });
        On(SC_GUILD_PROMOTION, guildMemberUpAndDownPositionCallBack);
        On(SC_GUILD_DEMOTION, guildMemberUpAndDownPositionCallBack);
        On(SC_GUILD_CAPTAIN_TRANSFER, guildCaptainTransferCallBack);
        On(SC_GUILD_APPLY_LIST, message => guildApplyerListCallBack.Raise(message.List(() => GuildApplyMemberUnit.Read(message))));
        On(SC_GUILD_ACCEPT_RESULT, message =>
        {
            // The member's values are read only after a 1. Any other result gives null, which
            // leaves the number of members as it was and tells listeners of the failure.
            var member = message.Int() == 1 ? GuildMemberUnit.ReadNew(message) : null;
            if (member != null)
                guildInfo.num++;
            guildAcceptApplyerCallBack.Raise(member);
        });
        On(SC_GUILD_REFUSE_RESULT, guildRefuseApplyerCallBack);
        On(SC_GUILD_NEW_APPLY, message =>
        {
            int waiting = message.Int();
            // Only 1 sets the flag here, while listeners get the number as it was sent.
            guildInfo.HasApplicants = waiting == 1;
            guildRedPointApplyCallBack.Raise(waiting);
        });
        On(SC_GUILD_MEMBER_BEKILL_BROADCAST, static message =>
        {
            // The message alternates used and unused values: victim, unused, killer, unused,
            // scene, x, unused, z. Each Skip passes over one of them.
            string victim = Text.Escape(message.WideText()), killer = Text.Escape(message.Skip().WideText());
            int scene = message.Skip().Int();
            float x = message.Float(), z = message.Skip().Float();
            // No line is added while the player is in a nation battle scene. Elsewhere the link's
            // target is the scene and the position: scene 12 at x 30 and z 80 gives "12,30,80",
            // before which AddLink puts the number of the link's kind.
            if (!GameSceneManager.GetSceneInNationPk())
                AddLink(ChatType.Guild, UrlType.FindRoad, UtilTools.StringBuilder(scene, ",", x, ",", z),
                    "ChatPanelUrl_Helper", "ChatPanelNotice_GuildPlayerBeKilled", victim, killer);
        });
        On(SC_GUILD_MEMBER_JOIN_BROADCAST, static message =>
        {
            string name = message.WideText();
            int vip = message.Int();
            AddLink(ChatType.Guild, UrlType.Name, $"{name},{vip}", "ChatPanelUrl_Welcome", "ChatPanelNotice_GuildPlayerJoin",
                ChatModule.GenerateVipName(vip, Text.Escape(name)));
        });
    }

    private void HandleGiftReplies()
    {
        // The result isn't looked at: whatever it is, the guild is queried again. SC_GUILD_DONATE
        // below does so only for 1.
        On(SC_GUILD_DONATE_RESULT, static _ => OnLogicQueryGuildInfo());
        On(SC_GUILD_DONATE, static message =>
        {
            if (message.Int() == 1)
                OnLogicQueryGuildInfo();
        });
        On(SC_GUILD_BOSS_DONATE, message => guildRedPointBossDonateCallBack.Raise(message.Int()));
        On(SC_GUILD_JIAN_KANG_DU_GIT, message =>
        {
            ShowAward(message.Text());
            RequestResources();
        });
        On(SC_GUILD_WELFARE_INFO, message => guildWelfareCallBack.Raise((message.Int(), message.Int())));
        // ToDictionary throws on a repeated key, so DistinctBy first keeps one entry for each
        // name, the earliest: ("A", 2) followed by ("A", 5) leaves 2. The two numbers stand before
        // the list in the message and have to be read first.
        On(SC_GUILD_BONUS_INFO, message => guildBonusCallBack.Raise(
            new(message.Int(), message.Int(),
                message.List(() => (Name: message.WideText(), Times: message.Int())).DistinctBy(static entry => entry.Name)
                    .ToDictionary())));
        // The arrival of this message alone counts as success. The bonus data is then requested
        // again, as none of it is read here.
        On(SC_GUILD_GIVE_OUT_BONUS, static _ =>
        {
            ShowNotice("GuildTabBonusSuccess");
            OnLogicGetGuildBonusInfo();
        });
        On(SC_GUILD_SHOP_LIST, message => guildShopListCallBack.Raise(message.List(() => GuildShopUnit.Read(message))));
        // An initializer assigns its members in the order written, so that order is the message's:
        // index, item, an unused value, number. After a failure nothing more is read and listeners
        // get null.
        On(SC_GUILD_BUY_ITEM_RESULT, message => guildBuyShopItemCallBack.Raise(
            message.Int() == 1 ? new() { index = message.Int(), itemID = message.Text(), num = message.Skip().Int(), bLock = false }
                : null));
        On(SS_GUILD_TOMOROW_SHOP_LIST, message => guildTShopListCallBack.Raise(message.List(message.Text)));
        On(SC_GUILD_SKILL_LIST, SetGuildSkillInfo);
        // The resources are requested after each success, even if OnGuildSKillChange doesn't know
        // the skill and returns early.
        On(SC_GUILD_SKILL_OPERATE_RET, message =>
        {
            if (message.Int() != 1)
                return;
            OnGuildSKillChange(message.Int(), message.Int());
            RequestResources();
        });
    }

    /// <summary>Members can vote out a master who stays away.</summary>
    private void HandleImpeachmentReplies()
    {
        On(GUILD_IMPEACH_RETURN_STATE, guildImpeachStateInfoCallBack);
        On(GUILD_IMPEACH_RETURN_BE_NOT, static _ => ShowNotice("ui_form_guild_56"));
        On(GUILD_IMPEACH_RETURN_THIS, static _ => ShowNotice("ui_form_guild_60"));
        // Both refusals show the same text, which names the configured length of absence.
        On(GUILD_IMPEACH_RETURN_CAPTAIN_OL, ShowRequiredAbsence);
        On(GUILD_IMPEACH_RETURN_OFFLINE_NOT, ShowRequiredAbsence);
        On(GUILD_IMPEACH_RETURN_MEMBER_NOT, static _ => ShowNotice("ui_form_guild_46"));
        On(GUILD_IMPEACH_RETURN_CAPITAL_NOT, static _ => ShowNotice("equip_smelt_006"));
        // Registered twice, once for the notice and once for the listeners, as are the successful
        // undo and poll below. This relies on Handle keeping both readers for one type.
        On(GUILD_IMPEACH_RETURN_START_SUCCEED, static _ => ShowNotice("GuildInfoPanel_Tip_ImpeachSuccess"));
        On(GUILD_IMPEACH_RETURN_START_SUCCEED, guildOpenImpeachSuccessCallBack);
        On(GUILD_IMPEACH_RETURN_PROGRESS, message => guildResponseImpeachInfoCallBack.Raise(GuildImpeachUnit.Read(message)));
        On(GUILD_IMPEACH_RETURN_UNDO_RIGHT_NOT, static _ => ShowNotice("ui_form_guild_59"));
        On(GUILD_IMPEACH_RETURN_UNDO_SUCCEED, static _ => ShowNotice("GuildInfoPanel_Tip_ImpeachCancelSuccess"));
        On(GUILD_IMPEACH_RETURN_UNDO_SUCCEED, guildUndoImpeachSuccessCallBack);
        On(GUILD_IMPEACH_RETURN_POLL_REPEAT, guildResponseImpeachRepeatCallBack);
        On(GUILD_IMPEACH_RETURN_POLL_SUCCEED, guildResponseImpeachSuccessCallBack);
        On(GUILD_IMPEACH_RETURN_POLL_SUCCEED, static _ => ShowNotice("ui_form_guild_53"));
        // There is no progress to show, so the state of the impeachment is asked for again.
        On(GUILD_IMPEACH_RETURN_PROGRESS_NOT, static _ => OnLogicQueryGuildImpeachInfo());
    }

    private static void ShowRequiredAbsence(MessageValues message) =>
        ShowNotice("ui_form_guild_47", GameConfigManager.GetIntVal("GuildonlineForImpeach"));

    /// <summary>
    /// The right side of each tuple is read completely, from left to right, before anything is
    /// assigned. Many neighbours are of the same type, so a wrong order would still compile and put
    /// values into the wrong fields.
    /// </summary>
    private void SetGuildInfo(MessageValues message)
    {
        (guildInfo.guildName, guildInfo.captainName, guildInfo.level) = (message.WideText(), message.WideText(), message.Int());
        (guildInfo.num, guildInfo.maxNum, guildInfo.Announcement) = (message.Int(), message.Int(), message.WideText());
        (guildInfo.maxContribution, guildInfo.HasApplicants, guildInfo.selfGuildPosition) = (message.Int(), message.Int() > 0,
            message.Int());
        (guildInfo.rank, guildInfo.declaration, guildInfo.guildPower) = (message.Int(), message.WideText(), message.Int());
        (guildInfo.devoteSilver, guildInfo.treatureTime, guildInfo.fireCount) = (message.Int(), message.Long(), message.Int());
        guildInfoCallBack.Raise(this);
    }

    private void SetGuildSetInfo(MessageValues message)
    {
        // The first value isn't used; the settings start after it.
        message.Skip();
        (guildInfo.autoAgree, guildInfo.limitLevelMin, guildInfo.limitLevelMax, guildInfo.limitPower) =
            (message.Int(), message.Int(), message.Int(), message.Int());
        (guildInfo.danceOpenState, guildInfo.danceDestine, guildInfo.maintainState) = (message.Int(), message.Int(), message.Int());
        guildSetInfoCallBack.Raise(this);
    }

    /// <summary>Each value is sent between two that aren't used.</summary>
    private void SetGuildNumInfo(MessageValues message)
    {
        // Takes three values and returns the middle one: from 9, 500, 0, 9, 80, 0 two calls give
        // 500 and 80. The five calls below use up 15 values, and their order decides which field
        // gets which.
        int Next()
        {
            int number = message.Skip().Int();
            message.Skip();
            return number;
        }

        (guildInfo.guildCapital, guildInfo.guildStable, guildInfo.guildProsperity) = (Next(), Next(), Next());
        (guildInfo.guildActionPoint, guildInfo.guildHealthDegree) = (Next(), Next());
        guildNumInfoCallBack.Raise(this);
    }

    private void SetGuildNumCountInfo(List<(GuildNumType Type, int Count)> bought)
    {
        // What was bought yesterday isn't in the list any more.
        dicGuildNumBuyCount.Clear();
        // Assigning by index lets a repeated type overwrite the earlier count, where Add would
        // throw.
        foreach (var (type, count) in bought)
            dicGuildNumBuyCount[type] = count;
        guildNumBuyInfoCallBack.Raise(this);
    }

    private void SetGuildTreasureInfo(List<(GuildRareTreasureType Type, int Count)> treasures)
    {
        // The message is the full list, so a type that it leaves out must lose its old entry.
        dicGuildTreasureInfo.Clear();
        foreach (var (type, count) in treasures)
            dicGuildTreasureInfo[type] = count;
        guildTreatureCallBack.Raise(this);
    }

    /// <summary>Every guild has all six buildings, even if the server leaves some out.</summary>
    private void SetGuildBuildInfo(MessageValues message)
    {
        // Starts from a fresh dictionary with a default entry for each known type, so buildings
        // that the message omits don't keep old data. The entries that follow replace these
        // defaults.
        dicGuildBuildingInfo = [];
        foreach (var type in s_buildings)
            dicGuildBuildingInfo[type] = new(type);
        // There is no count in front: entries of five values follow one another to the end of the
        // message. The initializer reads four of them in the order written, after the type.
        while (message.HasMore)
        {
            var type = (GuildBuildingType)message.Int();
            dicGuildBuildingInfo[type] = new(type)
            {
                buildLevel = message.Int(),
                buildCurExp = message.Int(),
                buildState = (GuildBuildingState)message.Int(),
                bUserTreasure = message.Int()
            };
        }
        guildBuildInfoCallBack.Raise(this);
    }

    private void SetGuildSkillInfo(MessageValues message)
    {
        // Emptied first, so that a skill missing from the new list doesn't remain.
        dicGuildSkills.Clear();
        while (message.HasMore)
        {
            var skill = new GuildSkillUnit
            {
                skillID = message.Int(),
                skillLevel = message.Int(),
                skillExp = message.Int(),
                state = (GuildSkillState)message.Int()
            };
            dicGuildSkills[skill.skillID] = skill;
        }
        guildSkillListCallBack.Raise(this);
    }

    private void OnBuildingResult(MessageValues message)
    {
        var result = (GuildBuildingErr)message.Int();
        // Both a finished request to build and a stopped one change the buildings and perhaps the
        // treasures, so both lists are loaded again. ShowResult tests separately for 0 before it
        // requests the resources, and shows a notice for failures as well.
        if (result is GuildBuildingErr.BUILD_LVUP_RET_SUCCESS or GuildBuildingErr.BUILD_LVUP_STOP_BUILDING_SUCCESS)
        {
            OnLogicRequestGuildBuildingInfo();
            OnLogicUseGuildTreatureList();
        }
        ShowResult(result, RequestResources);
    }

    private void OnGuildBuildLvup(GuildBuildingType type, int level)
    {
        // Without a stored entry for the building there is nothing to update, and neither the
        // event nor the chat line follows. This check also justifies the "!" below, since the
        // dictionary may be null.
        if (GetGuildBuildInfo(type) is null)
            return;
        // Replaces the whole entry and not just the level: experience, state and treasure use fall
        // back to what a new entry starts with.
        dicGuildBuildingInfo![type] = new(type) { buildLevel = level };
        guildBuildLevelUpCallback.Raise(type);

        // The hall's level is that of the guild, and the guest house limits the number of members.
        OnLogicQueryGuildInfo();
        SendToGuildChat(UtilTools.FormatWith(TextManager.GetUIString("GuildBuildLevelUp"), GetGuildBuildName(type), level));
    }

    private void OnGuildSKillChange(int id, int level)
    {
        // An unknown skill is ignored, with no event and no text.
        if (GetGuildSkillInfo(id) is not { } skill)
            return;
        skill.skillLevel = level;
        guildSkillLevelUpCallback.Raise(this);
        // The skill's name is looked up by its id: 301 uses the text "301_Name". The finished line
        // is shown to the player and also sent to the guild's chat.
        string text = UtilTools.FormatWith(TextManager.GetUIString("GuildS_0_0"), TextManager.GetNameString($"{id}_Name"), level);
        SystemText.ShowNoneSystemText(text, isSystem: true);
        SendToGuildChat(text);
    }

    /// <summary>
    /// Shared by the notice and the declaration, which differ only in the field that store sets.
    /// The answer's Name holds the new text here. A failed change keeps the old text, and listeners
    /// are told in either case.
    /// </summary>
    private void OnTextChanged(MessageValues message, Listeners<GuildAnswer> listeners, Action<string> store)
    {
        var answer = GuildAnswer.Read(message);
        if (answer.IsDone)
        {
            store(answer.Name);
            RequestResources();
        }
        listeners.Raise(answer);
    }

    /// <summary>
    /// An acceptance names no guild: the server applies it to the latest invitation. So a new question replaces the previous one.
    /// </summary>
    private void ShowInvitation(string inviter, string guild)
    {
        string question = UtilTools.FormatWith(TextManager.GetUIString("AgreeInviteGuild"), Text.Escape(inviter), Text.Escape(guild));
        SystemPrompt.ShowPlayerQuestion(InvitationQuestion, question, () =>
        {
            // Checked when the player agrees and not when the question appears, as time may pass
            // in between. If the check fails, no acceptance is sent.
            if (CheckQuitCD())
                OnLogicAgreeInviteGuild();
        });
    }

    private void RequestResources() => OnLogicRequestGuildNum(Role.GuildName);

    /// <summary>The member names of the enum are keys of texts.</summary>
    /// <param name="onSuccess">Only called for the result 0.</param>
    private static void ShowResult(Enum result, Action onSuccess)
    {
        // Convert accepts an enum of any underlying type, so one method serves all result enums.
        // The notice follows for success too, so the name of the member for 0 also needs a text.
        if (Convert.ToInt32(result, null) == 0)
            onSuccess();
        ShowNotice($"{result}");
    }

    private static void ShowAward(string awards) =>
        TaskAwardPanel.Show(AwardManager.ConvertToList(awards), TaskAwardPanel.AwardType.getAward);

    /// <summary>Adds a line to the chat, with a link at its end.</summary>
    /// <param name="values">The line's format arguments, already escaped.</param>
    private static void AddLink(ChatType channel, UrlType kind, string target, string label, string line, params object?[] values) =>
        ChatModule.AddUrl(
            UrlAddWay.AddToChatPanel, kind,
            UtilTools.FormatWith(TextManager.GetUIString(line), values) + "{0}",
            $"{(int)kind},{target}", TextManager.GetUIString(label), LinkColour, channel);
}
