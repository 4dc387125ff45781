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

    // Finding a guild
    public readonly Listeners<GuildAnswer> createGuildCallBack = new();
    public readonly Listeners<List<GuildListUnit>> searchGuildCallBack = new();

    /// <summary>The names of several guilds are separated by semicolons.</summary>
    public readonly Listeners<GuildAnswer> applyJoinGuildCallBack = new();
    public readonly Listeners<GuildAnswer> applyQuitGuildCallBack = new();

    /// <summary>A page of the list of all guilds.</summary>
    public readonly Listeners<List<GuildListUnit>> guildListItemAddCallbBack = new();
    public readonly Listeners<(int Icon, string ShortName)> guildSysmbolCallback = new();
    public readonly Listeners<ThirdGuildInfo> guildThirdInfoCallback = new();

    // The guild itself
    public readonly Listeners<GuildLife> guildInfoCallBack = new();
    public readonly Listeners<GuildLife> guildSetInfoCallBack = new();
    public readonly Listeners<GuildLife> guildNumInfoCallBack = new();
    public readonly Listeners<GuildLife> guildNumBuyInfoCallBack = new();
    public readonly Listeners<GuildLife> guildTreatureCallBack = new();
    public readonly Listeners<GuildLife> guildBuildInfoCallBack = new();
    public readonly Listeners<GuildBuildingType> guildBuildLevelUpCallback = new();

    /// <summary>The members who have asked for a building's upgrade.</summary>
    public readonly Listeners<List<string>> guildPettionCallback = new();
    public readonly Listeners<GuildAnswer> guildNoticeModifyCallBack = new();
    public readonly Listeners<GuildAnswer> guildDeclarationCallBack = new();
    public readonly Listeners<GuildAnswer> quitGuildSuccessCallBack = new();
    public readonly Listeners<List<GuildLogUnit>> guildLogCallBack = new();

    // Members
    public readonly Listeners<List<GuildMemberUnit>> guildMemberInfoCallBack = new();
    public readonly Listeners<GuildAnswer> guildFireMemberCallBack = new();
    public readonly Listeners<GuildAnswer> guildMemberUpAndDownPositionCallBack = new();
    public readonly Listeners<GuildAnswer> guildCaptainTransferCallBack = new();
    public readonly Listeners<List<GuildApplyMemberUnit>> guildApplyerListCallBack = new();

    /// <summary>The new member, or null if the applicant couldn't be accepted.</summary>
    public readonly Listeners<GuildMemberUnit?> guildAcceptApplyerCallBack = new();
    public readonly Listeners<GuildAnswer> guildRefuseApplyerCallBack = new();

    /// <summary>1 while there are open applications.</summary>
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
    public readonly Listeners<GuildLife> guildSkillLevelUpCallback = new();
    public readonly Listeners<GuildBonus> guildBonusCallBack = new();
    public readonly Listeners<(int, int)> guildWelfareCallBack = new();

    // No window uses these. They carry all values of the message, of which the first is its type.
    public readonly Listeners<ValueList> guildDonateLogCallBack = new();
    public readonly Listeners<ValueList> guildImpeachStateInfoCallBack = new();
    public readonly Listeners<ValueList> guildOpenImpeachSuccessCallBack = new();
    public readonly Listeners<ValueList> guildUndoImpeachSuccessCallBack = new();
    public readonly Listeners<ValueList> guildResponseImpeachRepeatCallBack = new();
    public readonly Listeners<ValueList> guildResponseImpeachSuccessCallBack = new();

    private static void On(MessageDefine.SCGuildMsg message, Action<MessageValues> read) =>
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD, message, read);

    private static void On(MessageDefine.SCGuildMsg message, Listeners<GuildAnswer> listeners) =>
        On(message, read => listeners.Raise(GuildAnswer.Read(read)));

    private static void On(MessageDefine.SCGuildMsg message, Listeners<ValueList> listeners) =>
        On(message, read => listeners.Raise(read.All));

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
        Hear(CallbackDefine.SERVER_CUSTOMMSG_VIRTUALREC_ADD, read =>
        {
            read.Skip();
            var guilds = new List<GuildListUnit>();
            for (int left = (read.All.GetCount() - 1) / GuildListUnit.ValueCount; left > 0; left--)
                guilds.Add(GuildListUnit.Read(read));
            guildListItemAddCallbBack.Raise(guilds);
        });
        On(SC_GUILD_CREATE_RESULT, createGuildCallBack);
        On(SC_GUILD_SEARCH_RESULT, read => searchGuildCallBack.Raise(read.List(() => GuildListUnit.Read(read))));
        On(SC_GUILD_APPLY_RESULT, applyJoinGuildCallBack);
        On(SC_GUILD_CANCEL_APPLY, applyQuitGuildCallBack);
        On(SC_GUILD_GUILD_SYSMBOL, read => guildSysmbolCallback.Raise((read.Int(), read.WideText())));
        On(SC_GUILD_OTHER_GUILD_INFO, read => guildThirdInfoCallback.Raise(ThirdGuildInfo.Read(read)));
        On(SC_GUILD_INVITE_JOIN_GUILD, read => ShowInvitation(inviter: read.WideText(), guild: read.WideText()));
        On(SC_GUILD_CREATED_BORADCAST, static read =>
        {
            string guild = read.WideText(), master = read.Skip().WideText();
            AddLink(
                ChatType.World, UrlType.Link, "GuildListPanel", "ChatPanelUrl_Guild", "ChatPanelNotice_GuildCreated",
                TextManager.GetUIString($"Nation{read.Int()}"), Text.Escape(guild), Text.Escape(master));
        });
    }

    private void HandleGuildReplies()
    {
        On(SC_GUILD_GUILD_INFO, SetGuildInfo);
        On(SC_GUILD_SET_INFO, SetGuildSetInfo);
        On(SC_GUILD_GUILD_NUM_INFO, SetGuildNumInfo);
        On(SC_GUILD_BUILDING_INFO, SetGuildBuildInfo);
        On(SS_GUILD_BUILDING_LEVEL_UP, OnBuildingResult);
        On(SC_GUILD_BUILDING_LVUP_BROADCAST, read => OnGuildBuildLvup((GuildBuildingType)read.Int(), read.Int()));
        On(SC_GUILD_GET_PETTION_LIST, read => guildPettionCallback.Raise(read.List(() => read.Skip().WideText())));
        On(SS_GUILD_NUM_BUY, read => ShowResult((GuildBuyErr)read.Skip().Int(), RequestResources));
        On(SC_GUILD_NUM_BUY_RECORD, read => SetGuildNumCountInfo(read.List(() => ((GuildNumType)read.Int(), read.Int()))));
        On(SC_GUILD_RARE_TREASURE_LIST, read => SetGuildTreasureInfo(read.List(() => ((GuildRareTreasureType)read.Int(), read.Int()))));
        On(SC_GUILD_USE_GUILD_RARE_TREASURE, static read =>
        {
            if ((GuildUserRareTreasureRet)read.Int() is var result
                && result != GuildUserRareTreasureRet.GUILD_USER_RARE_TREASURE_RET_SUCCESS)
            {
                ShowNotice($"{result}");
                return;
            }
            OnLogicQueryGuildInfo();
            OnLogicUseGuildTreatureList();
        });
        On(SS_GUILD_CHANGE_GUILD_SYSMBOL, read =>
        {
            if (read.Int() != 1)
                return;
            RequestResources();
            ShowNotice("GuildModiShortNameSucc");
        });
        On(SC_GUILD_NOTICE_RESULT, read => OnTextChanged(read, guildNoticeModifyCallBack, text => guildInfo.Announcement = text));
        On(SC_GUILD_DECLARATION_RESULT, read => OnTextChanged(read, guildDeclarationCallBack, text => guildInfo.declaration = text));
        On(SC_GUILD_DECLARATION_BROADCAST, static read =>
            SendToGuildChat(UtilTools.FormatWith(TextManager.GetSysString("GuildNoticeModi"), Text.Escape(read.WideText()))));
        On(SC_GUILD_QUIT_RESULT, quitGuildSuccessCallBack);
        On(SC_GUILD_LOG,
            read => guildLogCallBack.Raise(read.List(() => new GuildLogUnit((GuildLogType)read.Int(), read.Long(), read.WideText()))));
        On(SC_GUILD_LOG_DONATE, guildDonateLogCallBack);
    }

    private void HandleMemberReplies()
    {
        On(SC_GUILD_MEMBER_LIST, read =>
        {
            read.Skip().Skip();
            var members = read.List(() => GuildMemberUnit.Read(read));
            if (members.Count > 0)
                guildInfo.num = members.Count;
            guildMemberInfoCallBack.Raise(members);
        });
        On(SC_GUILD_FIRE_RESULT, read =>
        {
            var answer = GuildAnswer.Read(read);
            if (answer.IsDone)
                (guildInfo.num, guildInfo.fireCount) = (guildInfo.num - 1, guildInfo.fireCount + 1);
            guildFireMemberCallBack.Raise(answer);
        });
        On(SC_GUILD_PROMOTION, guildMemberUpAndDownPositionCallBack);
        On(SC_GUILD_DEMOTION, guildMemberUpAndDownPositionCallBack);
        On(SC_GUILD_CAPTAIN_TRANSFER, guildCaptainTransferCallBack);
        On(SC_GUILD_APPLY_LIST, read => guildApplyerListCallBack.Raise(read.List(() => GuildApplyMemberUnit.Read(read))));
        On(SC_GUILD_ACCEPT_RESULT, read =>
        {
            var member = read.Int() == 1 ? GuildMemberUnit.ReadNew(read) : null;
            if (member != null)
                guildInfo.num++;
            guildAcceptApplyerCallBack.Raise(member);
        });
        On(SC_GUILD_REFUSE_RESULT, guildRefuseApplyerCallBack);
        On(SC_GUILD_NEW_APPLY, read =>
        {
            int waiting = read.Int();
            guildInfo.HasApplicants = waiting == 1;
            guildRedPointApplyCallBack.Raise(waiting);
        });
        On(SC_GUILD_MEMBER_BEKILL_BROADCAST, static read =>
        {
            string victim = Text.Escape(read.WideText()), killer = Text.Escape(read.Skip().WideText());
            int scene = read.Skip().Int();
            float x = read.Float(), z = read.Skip().Float();
            if (!GameSceneManager.GetSceneInNationPk())
                AddLink(ChatType.Guild, UrlType.FindRoad, UtilTools.StringBuilder(scene, ",", x, ",", z),
                    "ChatPanelUrl_Helper", "ChatPanelNotice_GuildPlayerBeKilled", victim, killer);
        });
        On(SC_GUILD_MEMBER_JOIN_BROADCAST, static read =>
        {
            string name = read.WideText();
            int vip = read.Int();
            AddLink(ChatType.Guild, UrlType.Name, $"{name},{vip}", "ChatPanelUrl_Welcome", "ChatPanelNotice_GuildPlayerJoin",
                ChatModule.GenerateVipName(vip, name));
        });
    }

    private void HandleGiftReplies()
    {
        On(SC_GUILD_DONATE_RESULT, static _ => OnLogicQueryGuildInfo());
        On(SC_GUILD_DONATE, static read =>
        {
            if (read.Int() == 1)
                OnLogicQueryGuildInfo();
        });
        On(SC_GUILD_BOSS_DONATE, read => guildRedPointBossDonateCallBack.Raise(read.Int()));
        On(SC_GUILD_JIAN_KANG_DU_GIT, read =>
        {
            ShowAward(read.Text());
            RequestResources();
        });
        On(SC_GUILD_WELFARE_INFO, read => guildWelfareCallBack.Raise((read.Int(), read.Int())));
        On(SC_GUILD_BONUS_INFO, read => guildBonusCallBack.Raise(
            new(read.Int(), read.Int(),
                read.List(() => (Name: read.WideText(), Times: read.Int())).DistinctBy(static entry => entry.Name).ToDictionary())));
        On(SC_GUILD_GIVE_OUT_BONUS, static _ =>
        {
            ShowNotice("GuildTabBonusSuccess");
            OnLogicGetGuildBonusInfo();
        });
        On(SC_GUILD_SHOP_LIST, read => guildShopListCallBack.Raise(read.List(() => GuildShopUnit.Read(read))));
        On(SC_GUILD_BUY_ITEM_RESULT, read => guildBuyShopItemCallBack.Raise(
            read.Int() == 1 ? new() { index = read.Int(), itemID = read.Text(), num = read.Skip().Int(), bLock = false } : null));
        On(SS_GUILD_TOMOROW_SHOP_LIST, read => guildTShopListCallBack.Raise(read.List(read.Text)));
        On(SC_GUILD_SKILL_LIST, SetGuildSkillInfo);
        On(SC_GUILD_SKILL_OPERATE_RET, read =>
        {
            if (read.Int() != 1)
                return;
            OnGuildSKillChange(read.Int(), read.Int());
            RequestResources();
        });
    }

    /// <summary>Members can vote out a master who stays away.</summary>
    private void HandleImpeachmentReplies()
    {
        On(GUILD_IMPEACH_RETURN_STATE, guildImpeachStateInfoCallBack);
        On(GUILD_IMPEACH_RETURN_BE_NOT, static _ => ShowNotice("ui_form_guild_56"));
        On(GUILD_IMPEACH_RETURN_THIS, static _ => ShowNotice("ui_form_guild_60"));
        On(GUILD_IMPEACH_RETURN_CAPTAIN_OL, ShowRequiredAbsence);
        On(GUILD_IMPEACH_RETURN_OFFLINE_NOT, ShowRequiredAbsence);
        On(GUILD_IMPEACH_RETURN_MEMBER_NOT, static _ => ShowNotice("ui_form_guild_46"));
        On(GUILD_IMPEACH_RETURN_CAPITAL_NOT, static _ => ShowNotice("equip_smelt_006"));
        On(GUILD_IMPEACH_RETURN_START_SUCCEED, static _ => ShowNotice("GuildInfoPanel_Tip_ImpeachSuccess"));
        On(GUILD_IMPEACH_RETURN_START_SUCCEED, guildOpenImpeachSuccessCallBack);
        On(GUILD_IMPEACH_RETURN_PROGRESS, read => guildResponseImpeachInfoCallBack.Raise(GuildImpeachUnit.Read(read)));
        On(GUILD_IMPEACH_RETURN_UNDO_RIGHT_NOT, static _ => ShowNotice("ui_form_guild_59"));
        On(GUILD_IMPEACH_RETURN_UNDO_SUCCEED, static _ => ShowNotice("GuildInfoPanel_Tip_ImpeachCancelSuccess"));
        On(GUILD_IMPEACH_RETURN_UNDO_SUCCEED, guildUndoImpeachSuccessCallBack);
        On(GUILD_IMPEACH_RETURN_POLL_REPEAT, guildResponseImpeachRepeatCallBack);
        On(GUILD_IMPEACH_RETURN_POLL_SUCCEED, guildResponseImpeachSuccessCallBack);
        On(GUILD_IMPEACH_RETURN_POLL_SUCCEED, static _ => ShowNotice("ui_form_guild_53"));
        On(GUILD_IMPEACH_RETURN_PROGRESS_NOT, static _ => OnLogicQueryGuildImpeachInfo());
    }

    private static void ShowRequiredAbsence(MessageValues read) =>
        ShowNotice("ui_form_guild_47", GameConfigManager.GetIntVal("GuildonlineForImpeach"));

    private void SetGuildInfo(MessageValues read)
    {
        (guildInfo.guildName, guildInfo.captainName, guildInfo.level) = (read.WideText(), read.WideText(), read.Int());
        (guildInfo.num, guildInfo.maxNum, guildInfo.Announcement) = (read.Int(), read.Int(), read.WideText());
        (guildInfo.maxContribution, guildInfo.HasApplicants, guildInfo.selfGuildPosition) = (read.Int(), read.Int() > 0, read.Int());
        (guildInfo.rank, guildInfo.declaration, guildInfo.guildPower) = (read.Int(), read.WideText(), read.Int());
        (guildInfo.devoteSilver, guildInfo.treatureTime, guildInfo.fireCount) = (read.Int(), read.Long(), read.Int());
        guildInfoCallBack.Raise(this);
    }

    private void SetGuildSetInfo(MessageValues read)
    {
        read.Skip();
        (guildInfo.autoAgree, guildInfo.limitLevelMin, guildInfo.limitLevelMax, guildInfo.limitPower) =
            (read.Int(), read.Int(), read.Int(), read.Int());
        (guildInfo.danceOpenState, guildInfo.danceDestine, guildInfo.maintainState) = (read.Int(), read.Int(), read.Int());
        guildSetInfoCallBack.Raise(this);
    }

    /// <summary>Each value is sent between two that aren't used.</summary>
    private void SetGuildNumInfo(MessageValues read)
    {
        int Next()
        {
            int number = read.Skip().Int();
            read.Skip();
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
        foreach (var (type, count) in bought)
            dicGuildNumBuyCount[type] = count;
        guildNumBuyInfoCallBack.Raise(this);
    }

    private void SetGuildTreasureInfo(List<(GuildRareTreasureType Type, int Count)> treasures)
    {
        dicGuildTreasureInfo.Clear();
        foreach (var (type, count) in treasures)
            dicGuildTreasureInfo[type] = count;
        guildTreatureCallBack.Raise(this);
    }

    /// <summary>Every guild has all six buildings, even if the server leaves some out.</summary>
    private void SetGuildBuildInfo(MessageValues read)
    {
        dicGuildBuildingInfo = [];
        foreach (var type in s_buildings)
            dicGuildBuildingInfo[type] = new(type);
        while (read.HasMore)
        {
            var type = (GuildBuildingType)read.Int();
            dicGuildBuildingInfo[type] = new(type)
            {
                buildLevel = read.Int(),
                buildCurExp = read.Int(),
                buildState = (GuildBuildingState)read.Int(),
                bUserTreasure = read.Int()
            };
        }
        guildBuildInfoCallBack.Raise(this);
    }

    private void SetGuildSkillInfo(MessageValues read)
    {
        dicGuildSkills.Clear();
        while (read.HasMore)
        {
            var skill = new GuildSkillUnit
            {
                skillID = read.Int(),
                skillLevel = read.Int(),
                skillExp = read.Int(),
                state = (GuildSkillState)read.Int()
            };
            dicGuildSkills[skill.skillID] = skill;
        }
        guildSkillListCallBack.Raise(this);
    }

    private void OnBuildingResult(MessageValues read)
    {
        var result = (GuildBuildingErr)read.Int();
        if (result is GuildBuildingErr.BUILD_LVUP_RET_SUCCESS or GuildBuildingErr.BUILD_LVUP_STOP_BUILDING_SUCCESS)
        {
            OnLogicRequestGuildBuildingInfo();
            OnLogicUseGuildTreatureList();
        }
        ShowResult(result, RequestResources);
    }

    private void OnGuildBuildLvup(GuildBuildingType type, int level)
    {
        if (GetGuildBuildInfo(type) is null)
            return;
        dicGuildBuildingInfo![type] = new(type) { buildLevel = level };
        guildBuildLevelUpCallback.Raise(type);

        // The hall's level is that of the guild, and the guest house limits the number of members.
        OnLogicQueryGuildInfo();
        SendToGuildChat(UtilTools.FormatWith(TextManager.GetUIString("GuildBuildLevelUp"), GetGuildBuildName(type), level));
    }

    private void OnGuildSKillChange(int id, int level)
    {
        if (GetGuildSkillInfo(id) is not { } skill)
            return;
        skill.skillLevel = level;
        guildSkillLevelUpCallback.Raise(this);
        string text = UtilTools.FormatWith(TextManager.GetUIString("GuildS_0_0"), TextManager.GetNameString($"{id}_Name"), level);
        SystemText.ShowNoneSystemText(text, isSystem: true);
        SendToGuildChat(text);
    }

    private void OnTextChanged(MessageValues read, Listeners<GuildAnswer> listeners, Action<string> store)
    {
        var answer = GuildAnswer.Read(read);
        if (answer.IsDone)
        {
            store(answer.Name);
            RequestResources();
        }
        listeners.Raise(answer);
    }

    /// <summary>Accepting names no guild and holds for the last invitation, so a new question replaces the one before.</summary>
    private void ShowInvitation(string inviter, string guild)
    {
        string question = UtilTools.FormatWith(TextManager.GetUIString("AgreeInviteGuild"), Text.Escape(inviter), Text.Escape(guild));
        SystemPrompt.AskFor("guild invitation", question, () =>
        {
            if (CheckQuitCD())
                OnLogicAgreeInviteGuild();
        });
    }

    private void RequestResources() => OnLogicRequestGuildNum(Role.GuildName);

    /// <summary>The member names of the enum are keys of texts. 0 is success.</summary>
    private static void ShowResult(Enum result, Action onSuccess)
    {
        if (Convert.ToInt32(result, null) == 0)
            onSuccess();
        ShowNotice($"{result}");
    }

    private static void ShowAward(string awards) =>
        TaskAwardPanel.Show(AwardManager.ConvertToList(awards), TaskAwardPanel.AwardType.getAward);

    /// <summary>Adds a line to the chat that ends with a link.</summary>
    /// <param name="values">The line's format arguments, already escaped.</param>
    private static void AddLink(ChatType channel, UrlType kind, string target, string label, string line, params object?[] values) =>
        ChatModule.AddUrl(
            UrlAddWay.AddToChatPanel, kind,
            UtilTools.FormatWith(TextManager.GetUIString(line), values) + "{0}",
            $"{(int)kind},{target}", TextManager.GetUIString(label), LinkColour, channel);
}
