using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Friends;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Guild;

/// <summary>A possible partner for a lesson, or a request for one.</summary>
[Layout("GuildTeachPanel/Root/GTItem")]
public sealed class GuildTeachItem : SubPanelLogic
{
    private GuildTeachUnit? _data;
    private EmTeachType _type;

    private static GuildTeaching Teaching => ObjectManager.mRole!.Get<GuildTeaching>();

    /// <param name="type">The partner's role in the lesson.</param>
    public void ShowPartner(GuildTeachUnit partner, EmTeachType type)
    {
        (_data, _type) = (partner, type);
        Need("goNormal").Active = true;
        Need("goInvite").Active = false;
        Need<UISprite>("imageHead").spriteName = UtilTools.GetSpriteName(partner.job, partner.sex);
        Need<Text>("textName").Content = Text.Escape(partner.name);
        Need<Text>("textLevel").Content = $"Lv.{partner.level}";
        Need<Text>("textPower").Content = $"{partner.power:N0}";
        BindText("textFunc1", "FriendPanel_Title_AddFriend");
        BindText("textFunc2", "GT17");
        BindButton(Need<Button>("btnFunc1"), () => ObjectManager.mRole?.Get<Friendships>().AddFriend(partner.name), coolTime: 1);
        BindButton(Need<Button>("btnFunc2"), OnClickApplyBtn);
        ShowFriend();
    }

    /// <summary>Only players who aren't friends yet have the button that adds a friend.</summary>
    public void ShowFriend() =>
        Need("btnFunc1").Active = _data is { } partner && ObjectManager.mRole?.Get<Friendships>().IsInFriendList(partner.name) == false;

    /// <summary>Requests the lesson, unless the daily limit is reached. The button is disabled for a while in both cases.</summary>
    public void OnClickApplyBtn()
    {
        if (_data is not { } partner)
            return;
        Need<Button>("btnFunc2").Usable = false;
        CountDown.Start(Need<Text>("textFunc2"), GuildTeaching.RequestSeconds,
            static left => left > 0 ? $"{left}s" : TextManager.GetUIString("GT17") ?? "", () => Need<Button>("btnFunc2").Usable = true);
        bool learns = _type == EmTeachType.EM_TEACH_SENDER;
        if (!CheckDailyLimit(learns, atMost: -1))
            return;
        GuildLife.OnLogicRequestTeach(partner.name, _type);
        ChatModule.SendPrivateChat(partner.name, TextManager.GetUIString(learns ? "GT37" : "GT36") ?? "");
    }

    /// <param name="seconds">The time until the request expires.</param>
    /// <param name="onAnswered">Called when the request needs no answer any more.</param>
    public void ShowInvitation(string targetName, GuildBeTeachType beTeachType, double seconds, Action onAnswered)
    {
        Need("goNormal").Active = false;
        Need("goInvite").Active = true;
        BindTextFormat(Need<Text>("textContent"), beTeachType switch
        {
            GuildBeTeachType.BeGet => "GT15",
            GuildBeTeachType.BeSend => "GT16",
            _ => "GT0",
        }, Text.Escape(targetName));
        BindText("textFunc1", "EnemyChallengePanel_Refuse");
        BindText("textFunc2", "EnemyChallengePanel_Accept");
        BindButton(Need<Button>("btnFunc1"), Refuse);
        BindButton(Need<Button>("btnFunc2"), Accept);
        CountDown.Start(Need<Text>("textInviteTime"), seconds, left =>
        {
            Need<Slider>("imageSlider").Value = (float)left / Math.Max(GuildTeaching.RequestSeconds, 1);
            return $"{left}s";
        }, Refuse);

        void Refuse()
        {
            GuildLife.OnLogicResponceTeach(targetName, beTeachType, EmTeachAckResult.EM_TEACH_ACK_REFUSE);
            ChatModule.SendPrivateChat(targetName, TextManager.GetUIString("GT38") ?? "");
            onAnswered();
        }

        void Accept()
        {
            if (GameSceneManager.GetSceneMode() == SceneMode.AsuraBattle)
                SystemPrompt.ShowMsgBox(TextManager.GetUIString("UI_Tips"), TextManager.GetUIString("AusraQuitTips"),
                    PromptType.Style.CANCEL_OK, _ => Agree());
            else
                Agree();
        }

        void Agree()
        {
            if (CheckDailyLimit(learns: beTeachType == GuildBeTeachType.BeGet, atMost: 0))
                GuildLife.OnLogicResponceTeach(targetName, beTeachType, EmTeachAckResult.EM_TEACH_ACK_ACCEPT);
            onAnswered();
        }
    }

    /// <summary>Whether the number of the player's lessons today is within the limit. If not, a notice says so.</summary>
    /// <param name="atMost">By how much the count may exceed the limit; −1 if it must be below.</param>
    private static bool CheckDailyLimit(bool learns, int atMost)
    {
        bool isLeft = learns
            ? Teaching.GuildTeachGetTime <= GuildTeaching.MaxLessonsTaken + atMost
            : Teaching.GuildTeachSendTime <= GuildTeaching.MaxLessonsGiven + atMost;
        if (!isLeft)
            GuildLife.ShowNotice(learns ? "GT23" : "GT22");
        return isLeft;
    }
}
