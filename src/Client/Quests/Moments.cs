/*
 * Queues the milestones of the role as interruptions and shows them in the MomentPanel. OnReady
 * notes what the role already owns and then subscribes, so OnMount and OnPartner can tell a first
 * mount or partner from a later one; ShowLevel is called from outside. All of them go through
 * RequestMoment, whose Begin runs the effect and opens the panel when the turn comes.
 */
using Orrin.Client.Features;
using Orrin.Client.Features.Partners;
using Orrin.Client.Presentation;
using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>Shows milestones: a new level, the first partner and the first mount.</summary>
public sealed class Moments : RoleFeature
{
    private const int LevelSound = 125;
    private const int PartnerSound = 122;

    /// <summary>
    /// The newest request, shared by all instances; IsPending looks at no other.
    /// </summary>
    private static Interruptions.Request? s_last;

    private bool _hasMount;
    private int _partnerCount;

    private static MountDataView MountData => Instance.Get<MountDataView>()!;

    public override void OnReady()
    {
        (_hasMount, _partnerCount) = (MountData.GetActiveRemoteMount() != null, Companions.Owned.Count);
        // Subscribed after the counts are taken, so that the first change is compared with what
        // the role had before.
        MountData.Changed.Add(this, _ => OnMount());
        Role.Get<Companions>().onViewAddFunc.Add(this, OnPartner);
    }

    /// <summary>Whether a milestone is shown or still waits for its turn.</summary>
    public static bool IsPending => s_last is { IsOver: false };

    /// <summary>If the role gains several levels at once, only the last one is shown.</summary>
    public static void ShowLevel(int level) => RequestMoment(
        LevelTextOf(level),
        null,
        static () =>
        {
            EffectControl.PlayEffect(GameConfigManager.GetStrVal("LevelUpEff"), ObjectManager.mRole!, -1, 1, 0, null);
            SoundControl.PlayUIAudio(LevelSound);
        },
        () => ObjectManager.mRole?.mLevel == level);

    internal static string LevelTextOf(int level) => UtilTools.FormatWith(TextManager.GetUIString("Moment_Level"), level);

    private void OnMount()
    {
        // The data may change without an active mount. The flag is set once and keeps later
        // changes from repeating the milestone.
        if (_hasMount || MountData.GetActiveRemoteMount() == null)
            return;
        _hasMount = true;
        RequestMoment(TextManager.GetUIString("Moment_Mount"), null, static () => ObjectManager.mRole!.Get<Mounts>().UpMount());
    }

    private void OnPartner(PartnerDataViewObjectItem partner)
    {
        // Counts every new partner, shown or not. Starting from 0, the first sees 0 and goes on;
        // the second sees 1 and stops.
        if (_partnerCount++ > 0)
            return;
        string name = TextManager.GetNameString(partner.GetPetMainTpl()?.partnerName ?? "") ?? "";
        RequestMoment(
            UtilTools.FormatWith(TextManager.GetUIString("Moment_Partner"), name),
            static () => ObjectManager.mRole?.Get<Companions>().mPartner,
            static () => SoundControl.PlayUIAudio(PartnerSound));
    }

    private static void RequestMoment(string text, Func<CGameObject?>? subject, Action begin, Func<bool>? isStillTrue = null)
    {
        // Begin captures this variable, so it needs a value before Begin can be passed to Ask.
        Interruptions.Request request = null!;
        s_last = request = Interruptions.Ask(Speech.Moment, Begin, UIManager.HidePanel<MomentPanel>, isStillTrue);

        void Begin()
        {
            begin();
            UIManager.CreatePanel<MomentPanel>(moment => moment.Show(text, subject, request));
        }
    }
}
