using System.Linq;
using System.Text.Json;
using Orrin.Data.Protocol;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Saving;

/// <summary>
/// The properties and records of a role, a container or an item. Object ids aren't saved, nor are records with them,
/// since the ids are only valid until the server stops.
/// </summary>
internal sealed record SavedReplica(Dictionary<string, object> Properties, Dictionary<string, object[][]> Records)
{
    public static SavedReplica Of(Replica replica)
    {
        var properties = replica.Properties.Where(property => property.Value is not ObjectID)
            .ToDictionary(property => property.Key, property => WithType(property.Value, replica.Descriptions.Property(property.Key).Type));
        return new(properties, RecordsOf(replica, static _ => true));
    }

    public static Dictionary<string, object[][]> RecordsOf(Replica replica, Func<Record, bool> isWanted) => replica.AllRecords
        .Where(record => isWanted(record) && record.Rows.All(row => !row.Any(value => value is ObjectID)))
        .ToDictionary(record => record.Name, record => RowsOf(replica, record));

    /// <summary>A value or record that no longer fits isn't restored, and keeps its initial content.</summary>
    public void Restore(Replica replica, Action<string> log)
    {
        foreach ((string name, object value) in Properties)
            Try(() => replica.Set(name, value), log);
        foreach ((string name, object[][] rows) in Records)
            Try(() => replica.Record(name).Replace(rows), log);
    }

    private static void Try(Action restore, Action<string> log)
    {
        try
        {
            restore();
        }
        catch (Exception error)
        {
            log($"Not restored: {error.Message}");
        }
    }

    private static object[][] RowsOf(Replica replica, Record record)
    {
        int[] types = replica.Descriptions.Record(record.Name).Types;
        return [.. record.Rows.Select(row => row.Zip(types, WithType).ToArray())];
    }

    private static object WithType(object value, int type) => type == OuterDataType.OUTER_TYPE_WIDESTR ? new WideStr((string)value) : value;
}

internal sealed record SavedItem(int Slot, SavedReplica Content);

internal sealed record SavedContainer(int View, int Capacity, SavedReplica Content, SavedItem[] Items)
{
    public static SavedContainer Of(Container container) => new(container.View, container.Capacity, SavedReplica.Of(container),
        [.. container.Items.Select(item => new SavedItem(item.Slot, SavedReplica.Of(item)))]);

    public void Restore(Player role, Action<string> log)
    {
        Container container = role.Container(View, Capacity);
        Content.Restore(container, log);
        container.Clear();
        foreach (SavedItem item in Items)
            item.Content.Restore(container.Put(item.Slot), log);
    }
}

internal sealed record SavedRole(
    int Slot, string Name, int Job, int Sex, bool IsDeleted, int Scene, Position Place, SavedReplica Content, SavedContainer[] Containers,
    Dictionary<string, JsonElement>? Notes = null, Dictionary<string, string[]>? Beginnings = null)
{
    public static SavedRole Of(Player role)
    {
        (Scene? home, Position position) = role.ReturnPoint is { } returnPoint ? returnPoint : (role.LastScene, role.Position);
        return new(role.Slot, role.Name, role.Career, role.Sex, role.IsDeleted, home?.Number ?? 0, position,
            SavedReplica.Of(role), [.. role.Containers.Select(SavedContainer.Of)], role.SavedNotes.Save(), role.InitialRows);
    }

    /// <summary>
    /// Replaces the data of a new role by the saved data. Initial rows that were added to the game after the role was saved are kept,
    /// except in saved records that had no initial rows then.
    /// </summary>
    public void Restore(Player role, Action<string> log)
    {
        role.IsDeleted = IsDeleted;
        role.SavedNotes.Restore(Notes ?? []);
        string uid = $"{role.Uid}";
        var newRows = FindNewRows(role);
        Content.Restore(role, log);
        foreach ((Record record, object[] row) in newRows.Where(static entry => entry.Record.Find(0, entry.Row[0]) < 0))
            record.Add(row);

        // In early versions, this was the name.
        if (!long.TryParse(role.Get(ObjPropDefine.PropUid, ""), out _))
            role.Set(ObjPropDefine.PropUid, uid);
        foreach (SavedContainer container in Containers)
            container.Restore(role, log);
        if (role.World.Scene(Scene) is { } home)
            role.SetEntryPoint(home, Place);
    }

    /// <summary>
    /// The rows that new roles get, and that didn't exist when this role was last saved. Only from records that had initial rows then.
    /// </summary>
    private (Record Record, object[] Row)[] FindNewRows(Player role) => [.. role.AllRecords
        .SelectMany(record => record.Rows
            .Where(row => Beginnings?.GetValueOrDefault(record.Name)?.Contains($"{row[0]}") == false)
            .Select(row => (record, row)))];
}

/// <summary>
/// The saved data of a traveller: the notes, and the records that have changed. The other data mostly comes from the table of travellers.
/// </summary>
internal sealed record SavedTraveller(
    Dictionary<string, object[][]> Records, Dictionary<string, JsonElement> Notes, Dictionary<string, object>? Properties = null)
{
    private static readonly string[] s_apprenticeProperties =
        [ObjPropDefine.PropMasterName, ObjPropDefine.PropMasterAprtc, ObjPropDefine.PropLevel, ObjPropDefine.PropBattleAbility];

    /// <summary>For a traveller with a master, the master, the level and the power are saved, too.</summary>
    public static SavedTraveller Of(Player traveller) =>
        new(SavedReplica.RecordsOf(traveller, static record => record.HasChanged), traveller.SavedNotes.Save(),
            traveller.Get(ObjPropDefine.PropMasterName, "").Length == 0 ? null
                : SavedReplica.Of(traveller).Properties.Where(static property => s_apprenticeProperties.Contains(property.Key))
                    .ToDictionary());
}

/// <summary>The world's notes, the data of travellers by their <see cref="Player.Uid"/>, and the time of the last daily action.</summary>
internal sealed record SavedWorld(
    Dictionary<string, JsonElement> Notes, Dictionary<long, SavedTraveller> Travellers, DateTimeOffset? Kept = null)
{
    public static SavedWorld Of(GameWorld world) =>
        new(world.SavedNotes.Save(), world.Roles.Where(static role => role.Traveller is not null)
        .Select(static role => (role.Uid, Memory: SavedTraveller.Of(role)))
        .Where(static entry => entry.Memory.Records.Count + entry.Memory.Notes.Count > 0).ToDictionary(), world.LastDailyAction);

    public void Restore(GameWorld world, Action<string> log)
    {
        world.SavedNotes.Restore(Notes);
        world.LastDailyAction = Kept;
        foreach ((long uid, SavedTraveller saved) in Travellers)
        {
            if (world.Role(uid) is not { } traveller)
                continue;
            new SavedReplica(saved.Properties ?? [], saved.Records).Restore(traveller, log);
            traveller.SavedNotes.Restore(saved.Notes);
        }
    }
}

/// <summary>A saved account with its roles. Of its password, only a salted hash is saved.</summary>
internal sealed record SavedAccount(string Name, PasswordHash Secret, bool UsesLoginString, SavedRole[] Roles);
