/*
 * Tracks an apprentice's tasks through numbered stages whose goals and awards come from a table.
 * Other features add progress through Count and CountTogether, and CompleteStage checks the goals,
 * moves to the next stage and gives the awards. When no stage is left and the level suffices,
 * CanGraduate allows the end, which Masters.Graduate carries out. The client names a plan once in
 * CS_GET_APRTC_PLAN, and View remembers it for the later requests and updates that carry no name.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>The tasks of an apprentice before graduation, in stages. Each stage brings awards.</summary>
public sealed class Plans : IFeature
{
    /// <summary>
    /// Sent in place of 0 when the shown player has no current master.
    /// </summary>
    private const int PlanEnded = 1;

    /// <summary>What the apprentice has done in the current stage.</summary>
    public sealed class Plan
    {
        /// <summary>
        /// The key of the stage's row in the table. After the last stage it points past the table,
        /// which is how StageOf reports that all is done.
        /// </summary>
        public int Stage { get; set; } = 1;

        /// <summary>
        /// This and the two counters below start at 0 in each stage, so surplus tasks don't carry
        /// over.
        /// </summary>
        public int Lessons { get; set; }

        public int Zones { get; set; }

        public int Errands { get; set; }
    }

    /// <summary>Whose plan the player has looked at last.</summary>
    private sealed class View
    {
        public string Name { get; set; } = "";
    }

    public void Register(FeatureTable features)
    {
        void On(CSMasterAprtcMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, message, handler);

        On(CSMasterAprtcMsg.CS_GET_APRTC_PLAN, static (player, request) =>
        {
            // Stored before Show, which reads it, and kept for CompleteStage, whose message has no
            // name.
            player.State<View>().Name = request.Text();
            Show(player);
        });
        On(CSMasterAprtcMsg.CS_GET_FINISH_APRTC_AWARD, static (player, _) => CompleteStage(player));
        On(CSMasterAprtcMsg.CS_FINISH_APRTC_PLAN, static (player, request) =>
        {
            string name = request.Text();
            // Searches the sender's current apprentices only, so nobody else can confirm a
            // graduation.
            if (Masters.ApprenticesOf(player).FirstOrDefault(role => role.Name == name) is not { } apprentice)
                return;
            // Checked again here, since the message can arrive without a valid request from the
            // apprentice.
            if (CanGraduate(apprentice))
                Graduate(player, apprentice);
            else
                Notices.Show(player, "graduate_not_yet_there", new WideStr(name));
        });
        On(CSMasterAprtcMsg.CS_APRTC_APPLAY_FINISH_PLAN, static (player, _) => RequestGraduation(player));
        features.OnCommand("plan", "plan              does the tasks of the current stage as an apprentice, except for the power",
            static (player, _) =>
            {
                // After the last stage there is no row and nothing changes. Count also ignores
                // players without a master.
                if (StageOf(player) is { } row)
                    Count(player,
                        plan => (plan.Lessons, plan.Zones, plan.Errands) = (row.finishTaskTimes, row.secretTimes, row.intimacyOfferTimes));
                return $"{player.Name} is at stage {player.Notes<Plan>().Stage} of the plan.";
            });
        // A traveller confirms at once. The text is the apprentice's name, which RequestGraduation
        // sends as the first value.
        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_MASTER_APRTC, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLAY_FINISH_PLAN,
            static (traveller, request) =>
                traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, CSMasterAprtcMsg.CS_FINISH_APRTC_PLAN, request.Text()));
    }

    /// <summary>Starts the plan again, with a new master.</summary>
    public static void Reset(Player apprentice)
    {
        // Called by Masters.Join after the bond is set up, so progress from an earlier master is
        // lost.
        Plan plan = apprentice.Notes<Plan>();
        (plan.Stage, plan.Lessons, plan.Zones, plan.Errands) = (1, 0, 0, 0);
    }

    /// <summary>Counts a task in the plan of a player who is an apprentice.</summary>
    public static void Count(Player apprentice, Action<Plan> count)
    {
        // Without a current master the call is ignored, so callers don't need to check the bond.
        if (Masters.MasterOf(apprentice) is not null)
            count(apprentice.Notes<Plan>());
    }

    /// <summary>Counts a task for each player whose master is also in the list.</summary>
    public static void CountTogether(IEnumerable<Player> players, Action<Plan> count)
    {
        // Copied once, because the list is searched again for each player.
        Player[] all = [.. players];
        // The count goes to the apprentice. In a group of a master and two apprentices, each
        // apprentice gets one and the master none, unless the master's own master is there too.
        foreach (Player player in all.Where(player => Masters.MasterOf(player) is { } master && all.Contains(master)))
            count(player.Notes<Plan>());
    }

    /// <summary>
    /// Doesn't check for a master, so callers have to establish the bond themselves.
    /// </summary>
    public static bool CanGraduate(Player apprentice) =>
        StageOf(apprentice) is null && apprentice.Level >= apprentice.World.Constant("GraduationMinLevel");

    /// <summary>The row of the current stage; null after the last one.</summary>
    private static AprtcFinishPlane? StageOf(Player apprentice) =>
        apprentice.World.Tables.Get<AprtcFinishPlanData>().Find(apprentice.Notes<Plan>().Stage);

    /// <summary>
    /// The player's own name comes first and needs no master, so a graduate can still see the ended
    /// plan. Another name must belong to a current apprentice.
    /// </summary>
    private static Player? ShownApprentice(Player player)
        => player.State<View>().Name is var name && name == player.Name ? player
            : Masters.ApprenticesOf(player).FirstOrDefault(apprentice => apprentice.Name == name);

    private static void Show(Player player)
    {
        if (ShownApprentice(player) is not { } apprentice)
            return;
        Plan plan = apprentice.Notes<Plan>();
        bool isOver = Masters.MasterOf(apprentice) is null;
        Masters.Send(player, SCMasterAprtcMsg.SC_MASTERAPRTC_APRTC_PLAN,
            isOver ? PlanEnded : 0, new WideStr(apprentice.Name), plan.Stage, apprentice.Power, plan.Lessons, plan.Zones, plan.Errands);
    }

    /// <summary>Completes a stage if all its tasks are done. The apprentice or the master can request it.</summary>
    private static void CompleteStage(Player player)
    {
        // Works for either side, as the viewed name decides whose plan it is. After the last stage
        // there is no row and nothing happens.
        if (ShownApprentice(player) is not { } apprentice || Masters.MasterOf(apprentice) is not { } master
            || StageOf(apprentice) is not { } row)
            return;
        Plan plan = apprentice.Notes<Plan>();
        if (apprentice.Power < row.ability || plan.Lessons < row.finishTaskTimes || plan.Zones < row.secretTimes
            || plan.Errands < row.intimacyOfferTimes)
            return;
        (plan.Stage, plan.Lessons, plan.Zones, plan.Errands) = (plan.Stage + 1, 0, 0, 0);
        // The row was read before the stage moved on, so these are the awards of the completed
        // stage.
        Awards.Give(apprentice, row.aprtcAward, "letter_plan");
        if (master.Traveller is null)
            Awards.Give(master, row.masterAward, "letter_plan");
        // Sends the next stage with empty counters to the player who asked, not to the other one.
        Show(player);
    }

    private static void RequestGraduation(Player player)
    {
        if (Masters.MasterOf(player) is not { } master)
            return;
        // A master who can answer has to confirm. If the master can't, the graduation takes place
        // at once, so that an absent master doesn't hold it up.
        if (!CanGraduate(player))
            Notices.Show(player, "graduate_not_yet", player.World.Constant("GraduationMinLevel"));
        else if (master.CanAnswer)
        {
            Notices.Show(player, "graduate_asked", new WideStr(master.Name));
            Masters.Send(master, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLAY_FINISH_PLAN, new WideStr(player.Name), player.Level);
        }
        else
            Graduate(master, player);
    }

    /// <summary>Also updates the plan, which the apprentice may be looking at.</summary>
    private static void Graduate(Player master, Player apprentice)
    {
        // Runs first, as it ends the bond. Show then finds no master and sends the plan as ended.
        Masters.Graduate(master, apprentice);
        Show(apprentice);
    }
}
