using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>What an apprentice has to do before he graduates, stage by stage. Each brings something to him and to his master.</summary>
public sealed class Plans : IFeature
{
    private const int IsOver = 1;

    /// <summary>What he has done since the stage began.</summary>
    public sealed class Plan
    {
        public int Stage { get; set; } = 1;

        public int Lessons { get; set; }

        public int Zones { get; set; }

        public int Errands { get; set; }
    }

    /// <summary>Whose plan a player looks at.</summary>
    private sealed class View
    {
        public string Name { get; set; } = "";
    }

    public void Register(FeatureTable features)
    {
        void On(CSMasterAprtcMsg about, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, about, answer);

        On(CSMasterAprtcMsg.CS_GET_APRTC_PLAN, static (player, request) =>
        {
            player.State<View>().Name = request.Text();
            Show(player);
        });
        On(CSMasterAprtcMsg.CS_GET_FINISH_APRTC_AWARD, static (player, _) => GoOn(player));
        On(CSMasterAprtcMsg.CS_FINISH_APRTC_PLAN, static (player, request) =>
        {
            string name = request.Text();
            if (Masters.ApprenticesOf(player).FirstOrDefault(one => one.Name == name) is not { } apprentice)
                return;
            if (MayGraduate(apprentice))
                Graduate(player, apprentice);
            else
                Notices.Tell(player, "graduate_not_yet_there", new WideStr(name));
        });
        On(CSMasterAprtcMsg.CS_APRTC_APPLAY_FINISH_PLAN, static (player, _) => AskToGraduate(player));
        features.OnCommand("plan", "plan              does all that stands in his plan as an apprentice but grow strong",
            static (player, _) =>
            {
                if (RowOf(player) is { } row)
                    Count(player,
                        plan => (plan.Lessons, plan.Zones, plan.Errands) = (row.finishTaskTimes, row.secretTimes, row.intimacyOfferTimes));
                return $"{player.Name} is at stage {player.Notes<Plan>().Stage} of his plan.";
            });
        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_MASTER_APRTC, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLAY_FINISH_PLAN,
            static (traveller, request) =>
                traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, CSMasterAprtcMsg.CS_FINISH_APRTC_PLAN, request.Text()));
    }

    /// <summary>An apprentice begins with a new master.</summary>
    public static void Begin(Player apprentice)
    {
        Plan plan = apprentice.Notes<Plan>();
        (plan.Stage, plan.Lessons, plan.Zones, plan.Errands) = (1, 0, 0, 0);
    }

    /// <summary>An apprentice has done something that may stand in his plan.</summary>
    public static void Count(Player apprentice, Action<Plan> count)
    {
        if (Masters.TeacherOf(apprentice) is not null)
            count(apprentice.Notes<Plan>());
    }

    /// <summary>The same for all who have done it together with their masters.</summary>
    public static void CountTogether(IEnumerable<Player> people, Action<Plan> count)
    {
        Player[] all = [.. people];
        foreach (Player one in all.Where(one => Masters.TeacherOf(one) is { } master && all.Contains(master)))
            count(one.Notes<Plan>());
    }

    public static bool MayGraduate(Player apprentice) =>
        RowOf(apprentice) is null && apprentice.Level >= apprentice.World.Constant("GraduationMinLevel");

    /// <summary>Null behind the last stage.</summary>
    private static AprtcFinishPlane? RowOf(Player apprentice) =>
        apprentice.World.Tables.Get<AprtcFinishPlanData>().Find(apprentice.Notes<Plan>().Stage);

    private static Player? Shown(Player player)
        => player.State<View>().Name is var name && name == player.Name ? player
            : Masters.ApprenticesOf(player).FirstOrDefault(one => one.Name == name);

    private static void Show(Player player)
    {
        if (Shown(player) is not { } apprentice)
            return;
        Plan plan = apprentice.Notes<Plan>();
        bool isOver = Masters.TeacherOf(apprentice) is null;
        Masters.Tell(player, SCMasterAprtcMsg.SC_MASTERAPRTC_APRTC_PLAN,
            isOver ? IsOver : 0, new WideStr(apprentice.Name), plan.Stage, apprentice.Power, plan.Lessons, plan.Zones, plan.Errands);
    }

    /// <summary>Whoever of the two asks first, both get what the stage brings.</summary>
    private static void GoOn(Player player)
    {
        if (Shown(player) is not { } apprentice || Masters.TeacherOf(apprentice) is not { } master || RowOf(apprentice) is not { } row)
            return;
        Plan plan = apprentice.Notes<Plan>();
        if (apprentice.Power < row.ability || plan.Lessons < row.finishTaskTimes || plan.Zones < row.secretTimes
            || plan.Errands < row.intimacyOfferTimes)
            return;
        (plan.Stage, plan.Lessons, plan.Zones, plan.Errands) = (plan.Stage + 1, 0, 0, 0);
        Awards.Give(apprentice, row.aprtcAward, "letter_plan");
        if (master.Traveller is null)
            Awards.Give(master, row.masterAward, "letter_plan");
        Show(player);
    }

    private static void AskToGraduate(Player player)
    {
        if (Masters.TeacherOf(player) is not { } master)
            return;
        if (!MayGraduate(player))
            Notices.Tell(player, "graduate_not_yet", player.World.Constant("GraduationMinLevel"));
        else if (master.IsHere)
        {
            Notices.Tell(player, "graduate_asked", new WideStr(master.Name));
            Masters.Tell(master, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLAY_FINISH_PLAN, new WideStr(player.Name), player.Level);
        }
        else
            Graduate(master, player);
    }

    /// <summary>He may be looking at his plan.</summary>
    private static void Graduate(Player master, Player apprentice)
    {
        Masters.Graduate(master, apprentice);
        Show(apprentice);
    }
}
