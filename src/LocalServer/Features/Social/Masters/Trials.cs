/*
 * Keeps one row for each test with the partner's name, the end time and whether the award was
 * taken. A master starts a test of a graduate, and TakeAward pays out once the time is over and
 * then adds a finished row for the graduate. Taken rows go on a new day, which allows the next
 * test. GiveRemainingAwards settles rows whose partner has left the list.
 */
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>
/// Masters can test each of their graduates, at most once a day. When the test is over, the master can take an award. After that, the
/// graduate can take one, too.
/// </summary>
internal sealed class Trials : IFeature
{
    /// <summary>
    /// Belongs to the record of partners, while the two columns below belong to the record of
    /// tests.
    /// </summary>
    private const int PartnerNameColumn = 1;
    private const int EndColumn = 1;
    private const int TakenColumn = 2;
    private const string Award = "CapitalChivalry:30,CapitalCopper:800";

    private static readonly TimeSpan s_duration = TimeSpan.FromMinutes(30);

    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player =>
        {
            Record trials = Of(player);
            // Removes taken rows only, so an award still waiting isn't lost, but it blocks a new
            // test with that graduate. Goes backwards because rows move up on removal.
            for (int row = trials.Count - 1; row >= 0; row--)
                if (trials.Get<int>(row, TakenColumn) != 0)
                    trials.RemoveAt(row);
        });
        features.OnChanged(DataViewRecordNameDefine.MasterApprenticeReccord, GiveRemainingAwards);
        features.OnEntering(GiveRemainingAwards);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, CSMasterAprtcMsg.CS_MASTERAPRTC_FITHT_PRENCTICE,
            static (player, request) =>
            {
                // An existing row, running, finished or taken, prevents another test. The new row
                // ends 30 minutes from now and starts as not taken.
                if (Masters.GraduateOf(player, request.Text()) is { } graduate && Of(player).Find(0, graduate.Name) < 0)
                    Of(player).Add(new WideStr(graduate.Name), (player.World.Now + s_duration).ToUnixTimeSeconds(), 0);
            });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, CSMasterAprtcMsg.CS_MASTERAPRTC_GET_FIGHT_AWARD,
            static (player, request) => TakeAward(player, request.Text()));
    }

    private static Record Of(Player player) => player.Record(DataViewRecordNameDefine.MasterApprenticeFightReccord);

    /// <summary>Gives the awards that can't be taken any more, because the other role has left the player's list.</summary>
    private static void GiveRemainingAwards(Player player)
    {
        Record trials = Of(player), partners = player.Record(DataViewRecordNameDefine.MasterApprenticeReccord);
        for (int row = trials.Count - 1; row >= 0; row--)
        {
            // The partner is still listed, so the award can be taken the normal way.
            if (partners.Find(PartnerNameColumn, trials.Get<string>(row, 0)) >= 0)
                continue;
            // Read before the row is removed. A test that is still running, or whose award was
            // taken, is dropped without a letter.
            bool isEarned = trials.Get<int>(row, TakenColumn) == 0 && trials.Get<long>(row, EndColumn) <= player.World.UnixTime;
            trials.RemoveAt(row);
            if (isEarned)
                Awards.Give(player, Award, "letter_trial");
        }
    }

    private static void TakeAward(Player player, string name)
    {
        Record trials = Of(player);
        if (trials.Find(0, name) is not (>= 0 and var row) || trials.Get<int>(row, TakenColumn) != 0)
            return;
        if (trials.Get<long>(row, EndColumn) > player.World.UnixTime)
        {
            Notices.Show(player, "trial_not_over");
            return;
        }
        // Comes before the row is marked, so if the award can't be given now, the player can try
        // again.
        if (!Awards.TryGive(player, Award))
            return;
        trials.Set(row, TakenColumn, 1);
        Masters.Send(player, SCMasterAprtcMsg.SC_MASTERAPRTC_FIGHT_AWARD_SHOW, Award);
        // The graduate's row ends now, so their award is ready at once. When the graduate takes
        // it, GraduateOf returns null for the former master, so no row goes back.
        if (Masters.GraduateOf(player, name) is { Traveller: null } graduate && Of(graduate).Find(0, player.Name) < 0)
            Of(graduate).Add(new WideStr(player.Name), player.World.UnixTime, 0);
    }
}
