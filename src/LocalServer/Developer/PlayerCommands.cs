/*
 * Executes one line for one player and returns the answer as text. Execute splits the line with
 * Literals, offers the words to the world's features first, then tries the commands here, and at
 * last treats the first word as the name of a message to the client. The helpers change the world
 * through Player, Bag, Purse and the other game classes. They report unknown rows or names as
 * text, while failures in parsing are thrown and answered centrally in Execute.
 */
using System.Globalization;
using System.Linq;
using System.Reflection;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Quests;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Developer;

/// <summary>Commands that are executed for a player. Any other line sends the player the message with that name.</summary>
internal static class PlayerCommands
{
    public const string Help = $"""
        SERVER_CUSTOMMSG_EFFECT me "Level_Up"   sends this custom message; the prefix may be omitted
        SERVER_QUEUE 0 250 0                    sends this message of the protocol, with the values as written
        set Level 30      sets a property
        go 12             goes to a scene; go 12 30 -12 to a position in it
        crowd 50          adds people who walk around here
        summon beast_wolf 3   adds monsters, or any NPCs, in front of the player
        level 10          sets the level; exp 500 gives experience
        give Item1010001 5    adds items to the bag
        money Copper 1000     adds money of any currency: Gold, BindGold, Merit …
        heal              revives and heals the player; hurt 500 takes health, and kills if none is left
        claim CLIENT_CUSTOMMSG_SHOP 3 "Item2020002" -1   sends this request to the server, as a client does
        weather 3         changes the weather here: a row of the table "Weather"; 0 ends it
        quest 107         continues the main story at this quest
        {Literals.Help}
        """;

    /// <summary>
    /// Lets Send accept the short form, so TOOL_BOX finds SERVER_CUSTOMMSG_TOOL_BOX.
    /// </summary>
    private const string CustomPrefix = "SERVER_CUSTOMMSG_";

    /// <summary>More days, people or monsters at a time could block the server.</summary>
    private const int MaxCount = 366;

    /// <summary>
    /// Built once by reflection from the public constants, so a new constant can be sent without a
    /// change here. The values must be of type int for the cast to work. Names that differ only in
    /// case would make the dictionary, and with it this class, fail to initialise.
    /// </summary>
    private static readonly Dictionary<string, int> s_customMessages = typeof(CallbackDefine)
        .GetFields(BindingFlags.Public | BindingFlags.Static)
        .ToDictionary(field => field.Name, field => (int)field.GetRawConstantValue()!, StringComparer.OrdinalIgnoreCase);

    /// <summary>Executes a command that a player has written in the chat, if the server allows that.</summary>
    public static string ExecuteChatCommand(Player player, string line) =>
        player.World.AllowsChatCommands ? Execute(player, line) : "This server only obeys its own console.";

    public static string Execute(Player player, string line)
    {
        try
        {
            string[] words = Literals.Words(line);
            // The features answer null for words that aren't theirs, and only then are the
            // patterns tried, so a feature can take over a command listed here. The patterns also
            // check the number of words: "level" alone doesn't fit its command and falls through
            // to the last one, which looks for a message of that name.
            return player.World.Features.Execute(player, words) ?? words switch
            {
                ["set", var property, var value] => Set(player, property, value),
                ["go", var scene, .. var place] => Go(player, int.Parse(scene, CultureInfo.InvariantCulture), place),
                ["crowd", var count] => Crowd(player, ParseCount(count)),
                ["summon", var config, .. var count] => Summon(player, config, count is [var number] ? ParseCount(number) : 1),
                ["level", var level] => Set(player, ObjPropDefine.PropLevel, level),
                ["exp", var amount] => AddExperience(player, ParseInt(amount)),
                ["give", var item, .. var count] => Give(player, item, count is [var number] ? ParseInt(number) : 1),
                ["money", var currency, var amount] => AddMoney(player, Enum.Parse<Currency>(currency, ignoreCase: true), ParseInt(amount)),
                ["heal"] => Heal(player),
                ["hurt", var amount] => Hurt(player, ParseInt(amount)),
                ["claim", var request, .. var values] => Claim(player, Enum.Parse<CustomHeader>(request), values),
                ["weather", var row] => SetWeather(player.Scene!, ParseInt(row)),
                ["quest", var id] => JumpToQuest(player, ParseInt(id)),
                ["help"] or [] => $"{Help}\n{player.World.Features.Help}",
                [var message, .. var values] => Send(player, message, values),
            };
        }
        catch (IndexOutOfRangeException)
        {
            // An index past the end is answered as a missing argument rather than passed on to the
            // caller.
            return "Something is missing. See help.";
        }
        catch (Exception error) when (error is FormatException or ArgumentException or OverflowException)
        {
            // Covers malformed numbers, numbers out of range and unknown enum names. Changes made
            // before the exception stay, so helpers should parse their words before they change
            // anything.
            return $"{error.Message} See help.";
        }
    }

    private static string Set(Player player, string property, string value)
    {
        // The form of the word decides the stored type: 30 sets an int but 30L a long. The command
        // "level" passes its word through here as well.
        player.Set(property, Literals.Value(value, player));
        return $"{player.Name}: {property} is {player.Get<object>(property, "")}.";
    }

    private static string Go(Player player, int number, string[] place)
    {
        if (player.World.Scene(number) is not { } scene)
            return $"There is no scene {number}.";
        // Every part is parsed before the player moves, so a malformed coordinate leaves the
        // player in place.
        float[] point = Array.ConvertAll(place, part => float.Parse(part, CultureInfo.InvariantCulture));
        // Only exactly two numbers make a position, and they replace X and Z of the scene's start
        // while its other parts stay. With "go 12 30" there is just one number, so null is passed,
        // as with none.
        player.GoTo(scene, point is [var x, var z] ? scene.Start with { X = x, Z = z } : null);
        return $"{player.Name} goes to scene {number}.";
    }

    private static string SetWeather(Scene scene, int weather)
    {
        scene.Set(ObjPropDefine.PropWeather, weather);
        return weather == 0 ? "The weather is as usual again." : $"The weather becomes {weather}.";
    }

    private static string Crowd(Player player, int count)
    {
        // A count of zero or less adds nobody. The upper limit has been checked by ParseCount
        // before.
        for (int i = 0; i < count; i++)
        {
            // Each stroller gets four random points of its own. The offsets are whole numbers from
            // -20 to 19, because the upper bound of Next is excluded, and the height stays that of
            // the player.
            float[][] path = [.. Enumerable.Range(0, 4).Select(_ => RandomPointNear(player.Position))];
            var stroller = new Traveller { Name = $"Stroller {i + 1}", Job = player.Career, Sex = player.Sex, Path = path };
            stroller.Init();
            Walker.Spawn(player.World, player.Scene!, stroller);
        }
        return $"{count} people walk around.";

        static float[] RandomPointNear(Position position) =>
            [position.X + Random.Shared.Next(-20, 20), position.Y, position.Z + Random.Shared.Next(-20, 20), Random.Shared.Next(4)];
    }

    /// <summary>Parses a number that must be at most <see cref="MaxCount"/>.</summary>
    public static int ParseCount(string number) =>
        ParseInt(number) is <= MaxCount and var count ? count : throw new FormatException($"No more than {MaxCount} at a time.");

    /// <summary>
    /// The fixed culture keeps a command's meaning the same whatever the machine's regional
    /// settings are.
    /// </summary>
    private static int ParseInt(string number) => int.Parse(number, CultureInfo.InvariantCulture);

    private static string Summon(Player player, string config, int count)
    {
        // The name must be in one of the two tables before anything is spawned, so a misspelt one
        // changes nothing.
        if (player.World.Tables.Get<NpcClientData>().Find(config) is null
            && player.World.Tables.Get<NpcFuncClientData>().Find(config) is null)
            return $"No table of NPCs has {config}.";
        // SinCos returns the sine first, so X takes the sine of the facing and Z the cosine.
        // Facing 0 therefore gives the offset (0, 6), six units along Z.
        const float distance = 6;
        (float x, float z) = MathF.SinCos(player.Position.Facing);
        // Adding i to X sets the creatures side by side, one unit apart, instead of all on one
        // spot. Three of them at facing 0 stand at X + 0, X + 1 and X + 2. The row follows the X
        // axis whatever the facing is.
        for (int i = 0; i < count; i++)
            player.World.Spawn(config, player.Scene!,
                player.Position with { X = player.Position.X + (x * distance) + i, Z = player.Position.Z + (z * distance) });
        return $"{count} of {config} in front of {player.Name}.";
    }

    private static string AddExperience(Player player, int amount)
    {
        // The level is read only after the gain, so the answer includes any levels won by it.
        Experience.Gain(player, amount);
        return $"{player.Name} has level {player.Level}.";
    }

    private static string Give(Player player, string item, int count)
    {
        if (Bag.FindRow(player, item) is not { } row)
            return $"There is no item {item}.";
        // Only rows of equipment bring their colour level along; everything else is added with
        // quality 0.
        int quality = row is EquipItemInfo ? row.iColorLevel : 0;
        int given = 0;
        // Bag.Add takes an amount whole or not at all, so the full count is tried first and then
        // halves of it. For 5, success at once gives 5, and the bound given + amount <= count
        // rules out the later 2 and 1. If 5 is refused, 2 and then 1 are tried. A count of zero or
        // less skips the loop.
        for (int amount = count; amount > 0; amount /= 2)
            while (given + amount <= count && Bag.Add(player, item, amount, quality))
                given += amount;
        return $"{player.Name} has {given} of {item} more.{(given < count ? " The bag is full." : "")}";
    }

    /// <summary>
    /// The amount may be negative to take money away; when Purse refuses the change, the answer
    /// says that there is too little.
    /// </summary>
    private static string AddMoney(Player player, Currency currency, int amount)
        => Purse.Change(player, currency, amount) ? $"{player.Name} has {amount} {currency} more." : "There is too little.";

    private static string Hurt(Player player, int amount)
    {
        // Null stands in the place of an attacker, since nobody in the world deals this damage.
        player.TakeDamage(amount, null);
        return player.IsDead ? $"{player.Name} is dead." : $"{player.Name} is hurt.";
    }

    private static string Claim(Player player, CustomHeader request, string[] values)
    {
        // Values are converted in the order written, and the receiving handler reads them in that
        // order, so their types and sequence must suit it.
        player.Request(request, [.. values.Select(value => Literals.Value(value, player))]);
        return $"{player.Name} has sent the request.";
    }

    private static string Heal(Player player)
    {
        player.Revive();
        return $"{player.Name} has full health.";
    }

    private static string JumpToQuest(Player player, int quest)
    {
        // The quest must exist in the table before the jump, so an unknown number leaves the story
        // as it is.
        if (player.World.Tables.Get<TaskData>().Find(quest) is null)
            return $"There is no quest {quest}.";
        Quests.JumpTo(player, quest);
        return $"{player.Name} is at quest {quest}.";
    }

    private static string Send(Player player, string name, string[] words)
    {
        // Values are converted before the name is looked up, so an unreadable value is reported
        // first and nothing is sent.
        object[] values = Array.ConvertAll(words, word => Literals.Value(word, player));
        // Custom messages come first, by full name and then with the prefix added; protocol
        // messages follow. Enum.TryParse also accepts numbers as text, so without the test of the
        // first character a line such as "12" would send the message with that number.
        if (s_customMessages.TryGetValue(name, out int custom) || s_customMessages.TryGetValue(CustomPrefix + name, out custom))
            player.Send(custom, values);
        else if (Enum.TryParse(name, ignoreCase: true, out GlobalServerMsg message) && !char.IsAsciiDigit(name[0]))
            player.SendToClient(ServerMessages.Write(message, archive => Array.ForEach(values, value => WriteRaw(archive, value))));
        else
            return $"There is no message or command {name}. See help.";
        return $"Sent to {player.Name}.";
    }

    /// <summary>
    /// Bytes, shorts and zero-terminated texts are written directly, with the width or ending that
    /// their literal asked for. Everything else goes through WireValue, which picks the format by
    /// type. The discard is there because a switch expression can't stand alone as a statement.
    /// </summary>
    private static void WriteRaw(StoreArchive archive, object value) => _ = value switch
    {
        byte number => archive.WriteUInt8(number),
        short number => archive.WriteInt16(number),
        ZeroTerminatedText text => archive.WriteWideStrNoLen(text.Content),
        _ => WireValue.Write(archive, WireValue.TypeOf(value), WireValue.Read(value)),
    };
}
