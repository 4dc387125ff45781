using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Prison;

/// <summary>
/// After the battle at the border its prisoners stand on a square in Herongate for half an hour, and whoever sits in jail stands there in
/// effigy. His own people plead for him, the others mock him, each some times a day.
/// </summary>
public sealed class Prisoners : IFeature
{
    private const string Config = "nation_prisoner";
    private const string Pillory = "pillory";
    private const int Town = 12;
    private const int OfEachNation = 2;
    private const int MostShown = 8;
    private const int MinuteOfPlea = 60;
    private const int CopperPerLevel = 20;
    private const float Near = 15, Apart = 2.2f;

    private static readonly TimeSpan s_lasts = TimeSpan.FromMinutes(30);

    private sealed class Captive
    {
        public long Uid { get; set; }
        public long Until { get; set; }
    }

    private sealed class Square
    {
        public List<Captive> Captives { get; } = [];
    }

    /// <summary>Those who are seen there.</summary>
    private readonly Dictionary<long, Entity> _figures = [];

    public void Register(FeatureTable features)
    {
        features.OnStart(world => world.Every(TimeSpan.FromSeconds(1), () =>
        {
            Arrange(world);
            return true;
        }));
        features.OnActivityHours(ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND, static _ => { }, static world => Take(world));
        features.OnNewDay(static player =>
        {
            player.Set(ObjPropDefine.PropPleadNum, 0);
            player.Set(ObjPropDefine.PropInsultNum, 0);
        });
        features.OnCommand("prisoners", "prisoners         lets those of a battle be shown in Herongate", static (player, _) =>
        {
            Take(player.World);
            return "They are on their way.";
        });
        On(PrisonerC2SMsg.PRISONER_ARENA_REQUEST_LIST, static (player, _) => TellList(player));
        On(PrisonerC2SMsg.PRISONER_ARENA_PLEAD, (player, request) => Plead(player, request.Text()));
        On(PrisonerC2SMsg.PRISONER_ARENA_INSULT, (player, request) => Mock(player, request.Text()));

        void On(PrisonerC2SMsg subMessage, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_PRISONER, subMessage, answer);
    }

    private static List<Captive> Of(GameWorld world) => world.Notes<Square>().Captives;

    /// <summary>When he is free: one who sits in jail by what is left there.</summary>
    private static long EndOf(Player role, GameWorld world) =>
        JailTerms.IsJailed(role) ? JailTerms.EndTimeOf(role) : Of(world).Find(one => one.Uid == role.Uid)?.Until ?? 0;

    private static void Take(GameWorld world)
    {
        List<Captive> captives = Of(world);
        captives.Clear();
        foreach (int nation in (ReadOnlySpan<int>)[1, 2])
        {
            Player[] taken = [.. world.Roles
                .Where(role => role.Traveller is not null && role.Nation == nation && role.Level >= world.Constant("CampLevel"))];
            Random.Shared.Shuffle(taken);
            captives.AddRange(taken.Take(OfEachNation)
                .Select(role => new Captive { Uid = role.Uid, Until = world.UnixTime + (long)s_lasts.TotalSeconds }));
        }
    }

    /// <summary>All who are to be seen, in the order in which they came.</summary>
    private static Player[] Shown(GameWorld world) =>
    [
        .. Of(world).Where(one => one.Until > world.UnixTime).Select(one => world.Role(one.Uid)).OfType<Player>()
            .Concat(world.Roles.Where(role => role.Traveller is null && JailTerms.EndTimeOf(role) > world.UnixTime)).Take(MostShown),
    ];

    /// <summary>Brings those who have come, and takes those whose time is over.</summary>
    private void Arrange(GameWorld world)
    {
        Player[] shown = Shown(world);
        if (shown.Length == 0 && _figures.Count == 0)
            return;
        Scene town = world.Scene(Town)!;
        foreach (long gone in _figures.Keys.Except(shown.Select(static role => role.Uid)).ToArray())
        {
            town.Remove(_figures[gone]);
            _figures.Remove(gone);
        }
        foreach (Player role in shown.Where(role => !_figures.ContainsKey(role.Uid)))
        {
            Position first = world.PositionOf(Pillory);
            int free = Enumerable.Range(0, MostShown)
                .First(i => !_figures.Values.Any(figure => MathF.Abs(figure.Position.X - (first.X + (i * Apart))) < 1));
            Entity figure = MakeFigure(world, role);
            _figures.Add(role.Uid, figure);
            town.Add(figure, first with { X = first.X + (free * Apart), Facing = MathF.PI });
        }
    }

    private static Entity MakeFigure(GameWorld world, Player role)
    {
        Entity figure = world.CreateEntity(EntityKind.Npc);
        figure.Set(ObjPropDefine.PropName, role.Name);
        figure.Set(ObjPropDefine.PropConfig, Config);
        figure.Set(ObjPropDefine.PropScript, ObjPropDefine.ScriptBattleNpc);
        foreach (string look in (ReadOnlySpan<string>)[ObjPropDefine.PropResource, ObjPropDefine.PropCloth])
            figure.Set(look, role.Get(look, ""));
        figure.Set(ObjPropDefine.PropWeapon, "");
        figure.Set(ObjPropDefine.PropNation, role.Nation);
        figure.Set(ObjPropDefine.PropLevel, role.Level);
        figure.Set(ObjPropDefine.PropMaxHP, role.MaxHP);
        figure.Set(ObjPropDefine.PropHP, role.MaxHP);
        return figure;
    }

    private static void Tell(Player player, PrisonerS2CMsg subMessage, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_PRISONER, [subMessage, .. values]);

    private static void TellList(Player player)
    {
        Player[] own = [.. Shown(player.World).Where(role => role.Nation == player.Nation)];
        Tell(player, PrisonerS2CMsg.PRISONER_REV_PRISONER_LIST, [own.Length, .. own.SelectMany(role => (object[])
            [new WideStr(role.Name), role.Job, role.Sex, role.Level, role.Get(ObjPropDefine.PropNationPost, 0),
                Crimes.GuiltOf(role) / 10, EndOf(role, player.World)])]);
    }

    private static Player? Find(Player player, string name, bool isOwn) =>
        player.Scene?.Number == Town && player.World.PositionOf(Pillory).DistanceTo(player.Position) <= Near + (MostShown * Apart)
            ? Shown(player.World).FirstOrDefault(role => role.Name == name && role != player && role.Nation == player.Nation == isOwn)
            : null;

    /// <summary>Counts it for today; false when it was often enough.</summary>
    private static bool Spend(Player player, string property, string most)
    {
        int done = player.Get(property, 0);
        if (done >= player.World.Constant(most))
            return false;
        player.Set(property, done + 1);
        return true;
    }

    private static void Plead(Player player, string name)
    {
        if (Find(player, name, isOwn: true) is not { } role)
        {
            // Others may have freed him.
            TellList(player);
            return;
        }
        if (!Spend(player, ObjPropDefine.PropPleadNum, "PleadNumMax"))
            return;
        if (JailTerms.IsJailed(role))
            JailTerms.Shorten(role, MinuteOfPlea);
        if (Of(player.World).Find(one => one.Uid == role.Uid) is { } captive)
            captive.Until -= MinuteOfPlea;
        Tell(player, PrisonerS2CMsg.PRISONER_PLEAD_SUC_REV, new WideStr(name), MinuteOfPlea);
    }

    private static void Mock(Player player, string name)
    {
        if (Find(player, name, isOwn: false) is not { } role || !Spend(player, ObjPropDefine.PropInsultNum, "PleadInsultNumMax"))
            return;
        Purse.Gain(player, player.Level * CopperPerLevel);
        Tell(player, PrisonerS2CMsg.PRISONER_INSULT_SUC_REV, new WideStr(role.Name));
    }
}
