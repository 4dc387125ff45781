using Orrin.Client.Features;
using Orrin.Client.Features.Partners;
using Orrin.Client.Presentation;
using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>What the world stands still for: a new level, the first partner, the first horse. What the story shows has films.</summary>
public sealed class Moments : RoleFeature
{
    private const int LevelSound = 125;
    private const int FriendSound = 122;

    private static Interruptions.Turn? s_last;

    private bool _hasMount;
    private int _friends;

    private static MountDataView Stable => Instance.Get<MountDataView>()!;

    public override void OnReady()
    {
        (_hasMount, _friends) = (Stable.GetActiveRemoteMount() != null, Companions.Owned.Count);
        Stable.Changed.Add(this, _ => OnMount());
        Role.Get<Companions>().onViewAddFunc.Add(this, OnPartner);
    }

    /// <summary>One is there, or still to come.</summary>
    public static bool IsAwaited => s_last is { IsOver: false };

    /// <summary>Of several levels at once the player sees the last.</summary>
    public static void TellLevel(int level) => Tell(
        WordsOf(level),
        null,
        static () =>
        {
            EffectControl.PlayEffect(GameConfigManager.GetStrVal("LevelUpEff"), ObjectManager.mRole!, -1, 1, 0, null);
            SoundControl.PlayUIAudio(LevelSound);
        },
        () => ObjectManager.mRole?.mLevel == level);

    internal static string WordsOf(int level) => UtilTools.FormatWith(TextManager.GetUIString("Moment_Level"), level);

    private void OnMount()
    {
        if (_hasMount || Stable.GetActiveRemoteMount() == null)
            return;
        _hasMount = true;
        Tell(TextManager.GetUIString("Moment_Mount"), null, static () => ObjectManager.mRole!.Get<Mounts>().UpMount());
    }

    private void OnPartner(PartnerDataViewObjectItem partner)
    {
        if (_friends++ > 0)
            return;
        string name = TextManager.GetNameString(partner.GetPetMainTpl()?.partnerName ?? "") ?? "";
        Tell(
            UtilTools.FormatWith(TextManager.GetUIString("Moment_Partner"), name),
            static () => ObjectManager.mRole?.Get<Companions>().mPartner,
            static () => SoundControl.PlayUIAudio(FriendSound));
    }

    private static void Tell(string words, Func<CGameObject?>? star, Action begin, Func<bool>? isStillTrue = null)
    {
        Interruptions.Turn turn = null!;
        s_last = turn = Interruptions.Ask(Speech.Moment, Begin, UIManager.HidePanel<MomentPanel>, isStillTrue);

        void Begin()
        {
            begin();
            UIManager.CreatePanel<MomentPanel>(moment => moment.Show(words, star, turn));
        }
    }
}
