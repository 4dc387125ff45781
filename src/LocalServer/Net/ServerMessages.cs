/*
 * Builds each message as a finished byte array, which callers such as Session then send. Every
 * method goes through Write, which puts the id in front; messages about records also go through
 * WriteRecordMessage, which adds the owner and the record's index. Properties and records are sent
 * as indexes and untagged values, so a client can only read them with the tables from
 * PropertyTable and RecordTable. Session.Send therefore sends both tables ahead of a message
 * whenever the descriptions have changed. Values are read while the message is built, so change
 * the world first and then call these methods.
 */
using System.Linq;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Values;
using Orrin.LocalServer.Login;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Net;

/// <summary>Writes the messages of the server.</summary>
internal static class ServerMessages
{
    /// <summary>
    /// These values are the same for all entities; WriteDestination takes only the destination and
    /// the speed from the entity itself.
    /// </summary>
    private const float TurningSpeed = 100;
    private const float JumpSpeed = 100;
    private const int MoveMode = 1;

    /// <summary>The first message to a client that has connected.</summary>
    public static byte[] Version(bool withHeartbeat) => Write(GlobalServerMsg.SERVER_MSG_VERSION, archive =>
    {
        // Keep this well below two thirds of checkSeconds. Here a client waits at least 20
        // seconds, which leaves room for several beats of 5 seconds before it gives up.
        const int beatSeconds = 5;

        // A client counts the connection as lost after at least two thirds of this time without data.
        const int checkSeconds = 30;

        // Five bytes are sent in either case: 0, 5, 30, 0, 1 with the heartbeat, and five zeros
        // without it.
        archive.WriteInt8(0);
        archive.WriteInt8(withHeartbeat ? beatSeconds : 0);
        archive.WriteInt8(withHeartbeat ? checkSeconds : 0);
        archive.WriteInt8(0);
        archive.WriteInt8(withHeartbeat ? 1 : 0);
    });

    /// <summary>
    /// The message is its id alone, since the content writes nothing.
    /// </summary>
    public static byte[] Idle() => Write(GlobalServerMsg.SERVER_IDLE, _ => { });

    public static byte[] Trace(int timestamp, int type, int serial) => Write(GlobalServerMsg.SERVER_MSG_TRACERT, archive =>
    {
        archive.WriteInt32(timestamp);
        archive.WriteInt8(type);
        archive.WriteInt32(serial);
        archive.WriteInt16(0);
    });

    public static byte[] ErrorCode(int code) => Write(GlobalServerMsg.SERVER_ERROR_CODE, archive => archive.WriteInt32(code));

    /// <summary>
    /// Only the middle number carries information; the zeros around it keep the position in its
    /// place.
    /// </summary>
    public static byte[] Queue(int position) => Write(GlobalServerMsg.SERVER_QUEUE, archive =>
    {
        archive.WriteInt32(0);
        archive.WriteInt32(position);
        archive.WriteInt32(0);
    });

    /// <summary>
    /// An entry has no number of its own, so a client can only tell its index from its place in the
    /// table. The order here has to agree with the indexes that WriteProperty gets from
    /// Descriptions.Property.
    /// </summary>
    public static byte[] PropertyTable(Descriptions descriptions) => Write(GlobalServerMsg.SERVER_PROPERTY_TABLE, archive =>
    {
        archive.WriteInt16(descriptions.Properties.Count);
        foreach ((string name, int type) in descriptions.Properties)
        {
            archive.WriteStringNoLen(name);
            archive.WriteInt8(type);
        }
    });

    /// <summary>
    /// The types are those of the columns, in order. RecordRows and RecordCell write values without
    /// tags, so this is where a client learns how to read them.
    /// </summary>
    public static byte[] RecordTable(Descriptions descriptions) => Write(GlobalServerMsg.SERVER_RECORD_TABLE, archive =>
    {
        archive.WriteInt16(descriptions.Records.Count);
        foreach ((string name, int[] types) in descriptions.Records)
        {
            archive.WriteStringNoLen(name);
            archive.WriteInt16(types.Length);
            foreach (int type in types)
                archive.WriteInt8(type);
        }
    });

    public static byte[] LoginSucceed(Account account, DateTimeOffset now) => Write(GlobalServerMsg.SERVER_LOGIN_SUCCEED, archive =>
    {
        // Nine 32-bit numbers, with the date and time in the middle. The zeros hold places and
        // can't be left out without shifting what follows.
        foreach (int number in (ReadOnlySpan<int>)[0, 0, now.Year, now.Month, now.Day, now.Hour, now.Minute, now.Second, 0])
            archive.WriteInt32(number);
        archive.WriteInt32(account.Roles.Count);
        // Each role is a list with its own count, six, and a tag for each value. The tag can only
        // come from the value's runtime type, so 0 and 0.0 aren't interchangeable, nor are a
        // string and a WideStr. Deleted roles are sent too, marked with a 1.
        foreach (Player role in account.Roles)
            WriteValues(archive, [role.Slot, 0, new WideStr(role.Name), new WideStr(role.Summary), role.IsDeleted ? 1 : 0, 0.0]);
    });

    /// <summary>
    /// The id is the player's, but the properties are those of the scene.
    /// </summary>
    public static byte[] EntryScene(Scene scene, Player player) => Write(GlobalServerMsg.SERVER_ENTRY_SCENE, archive =>
    {
        archive.WriteInt32(0);
        archive.WriteObject(player.Id);
        WriteProperties(archive, scene);
    });

    public static byte[] ExitScene() => Write(GlobalServerMsg.SERVER_EXIT_SCENE, _ => { });

    public static byte[] Added(Entity entity) => Write(GlobalServerMsg.SERVER_ADD_OBJECT, archive =>
    {
        archive.WriteObject(entity.Id);
        WritePosition(archive, entity.Position);
        // The destination follows the current position, so a client that sees an entity appear
        // halfway also learns where it is going.
        WriteDestination(archive, entity);
        WriteProperties(archive, entity);
    });

    public static byte[] Removed(Entity entity) => Write(GlobalServerMsg.SERVER_REMOVE_OBJECT, archive => archive.WriteObject(entity.Id));

    /// <summary>Attaches an entity, such as a ram, to its user.</summary>
    public static byte[] Linked(Entity entity, Entity user) => Write(GlobalServerMsg.SERVER_LINK_TO, archive =>
    {
        archive.WriteObject(entity.Id);
        archive.WriteObject(user.Id);
        // This is the position of the user, not that of the attached entity.
        WritePosition(archive, user.Position);
    });

    public static byte[] Unlinked(Entity entity) => Write(GlobalServerMsg.SERVER_UNLINK, archive => archive.WriteObject(entity.Id));

    public static byte[] Location(Entity entity) => Write(GlobalServerMsg.SERVER_LOCATION, archive =>
    {
        archive.WriteObject(entity.Id);
        WritePosition(archive, entity.Position);
    });

    /// <summary>
    /// Has only the destination; the current position is sent by Location.
    /// </summary>
    public static byte[] Moving(Entity entity) => Write(GlobalServerMsg.SERVER_MOVING, archive =>
    {
        archive.WriteObject(entity.Id);
        WriteDestination(archive, entity);
    });

    public static byte[] Speech(ObjectID speaker, string text) => Write(GlobalServerMsg.SERVER_SPEECH, archive =>
    {
        archive.WriteObject(speaker);
        archive.WriteWideStrNoLen(text);
    });

    public static byte[] Property(Replica owner, string name) => Write(GlobalServerMsg.SERVER_OBJECT_PROPERTY, archive =>
    {
        WriteOwner(archive, owner);
        // A count of one, so that the layout is the same as in WriteProperties.
        archive.WriteInt16(1);
        WriteProperty(archive, owner, name);
    });

    public static byte[] RecordRows(Replica owner, Record record, int first, int count)
        => WriteRecordMessage(GlobalServerMsg.SERVER_RECORD_ADDROW, owner, record, (archive, types) =>
        {
            // The count is written before the rows and isn't checked against them, so first +
            // count mustn't exceed the number of rows. With first 3 and count 2, the rows 3 and 4
            // follow. Each row also needs one value per column type, as Zip stops at the shorter
            // of the two.
            archive.WriteInt16(first);
            archive.WriteInt16(count);
            foreach (object[] row in record.Rows.Skip(first).Take(count))
            {
                foreach ((int type, object value) in types.Zip(row))
                    WireValue.Write(archive, type, value);
            }
        });

    /// <summary>
    /// Only the record's name and the given number are used, so this works before or after the row
    /// is taken out.
    /// </summary>
    public static byte[] RecordRowRemoved(Replica owner, Record record, int row)
        => WriteRecordMessage(GlobalServerMsg.SERVER_RECORD_DELROW, owner, record, (archive, _) => archive.WriteInt16(row));

    public static byte[] RecordCell(Replica owner, Record record, int row, int column)
        => WriteRecordMessage(GlobalServerMsg.SERVER_RECORD_GRID, owner, record, (archive, types) =>
        {
            // The number of cells that follow. The value is read from the record at this moment,
            // so the cell must already have its new content.
            archive.WriteInt16(1);
            archive.WriteInt16(row);
            archive.WriteInt8(column);
            WireValue.Write(archive, types[column], record.Rows[row][column]);
        });

    public static byte[] RecordCleared(Replica owner, Record record)
        => WriteRecordMessage(GlobalServerMsg.SERVER_RECORD_CLEAR, owner, record, (_, _) => { });

    public static byte[] ContainerCreated(Container container) => Write(GlobalServerMsg.SERVER_CREATE_VIEW, archive =>
    {
        archive.WriteInt16(container.View);
        archive.WriteInt16(container.Capacity);
        WriteProperties(archive, container);
    });

    public static byte[] ItemAdded(Container container, Item item) => Write(GlobalServerMsg.SERVER_VIEW_ADD, archive =>
    {
        archive.WriteInt16(container.View);
        archive.WriteInt16(item.Slot);
        WriteProperties(archive, item);
    });

    /// <summary>
    /// Takes the slot instead of the item, so it can still be called when the item has left the
    /// container.
    /// </summary>
    public static byte[] ItemRemoved(Container container, int slot) => Write(GlobalServerMsg.SERVER_VIEW_REMOVE, archive =>
    {
        archive.WriteInt16(container.View);
        archive.WriteInt16(slot);
    });

    /// <summary>
    /// The message number becomes the first tagged value and is included in the count: with two
    /// values, the count is 3.
    /// </summary>
    public static byte[] Custom(int message, object[] values)
        => Write(GlobalServerMsg.SERVER_CUSTOM, archive => WriteValues(archive, [message, .. values]));

    /// <summary>Writes a message: its id, then the content.</summary>
    public static byte[] Write(GlobalServerMsg id, Action<StoreArchive> content)
    {
        var archive = new StoreArchive(128);
        archive.WriteInt8((int)id);
        content(archive);
        // The archive's buffer can be longer than its content. The range copies just the bytes
        // written so far into a new array.
        return archive.GetData()[..archive.GetOffset()];
    }

    /// <summary>
    /// Looks up the record by its name in the owner's descriptions, writes the header that all
    /// record messages share, and hands the column types to the content, which needs them to write
    /// cells.
    /// </summary>
    private static byte[] WriteRecordMessage(GlobalServerMsg id, Replica owner, Record record, Action<StoreArchive, int[]> content)
        => Write(id, archive =>
        {
            (int index, int[] types) = owner.Descriptions.Record(record.Name);
            WriteOwner(archive, owner);
            archive.WriteInt16(index);
            content(archive, types);
        });

    private static void WriteOwner(StoreArchive archive, Replica owner)
    {
        archive.WriteInt8(owner.Kind);
        archive.WriteObject(owner.Id);
    }

    private static void WriteProperties(StoreArchive archive, Replica owner)
    {
        // The count must match the number of properties written below, since nothing else marks
        // the end of the list.
        archive.WriteInt16(owner.Properties.Count);
        foreach (string name in owner.Properties.Keys)
            WriteProperty(archive, owner, name);
    }

    private static void WriteProperty(StoreArchive archive, Replica owner, string name)
    {
        (int index, int type) = owner.Descriptions.Property(name);
        // The index stands for the name, and the value is written in the type from the table, not
        // in one chosen by its runtime type. No tag is sent, so a value written as another type
        // would shift the rest of the message.
        archive.WriteInt16(index);
        WireValue.Write(archive, type, owner.Properties[name]);
    }

    private static void WriteValues(StoreArchive archive, object[] values)
    {
        archive.WriteInt16(values.Length);
        foreach (object value in values)
            WireValue.WriteTagged(archive, value);
    }

    private static void WritePosition(StoreArchive archive, Position position)
    {
        archive.WriteFloat(position.X);
        archive.WriteFloat(position.Y);
        archive.WriteFloat(position.Z);
        archive.WriteFloat(position.Facing);
    }

    private static void WriteDestination(StoreArchive archive, Entity entity)
    {
        // Four floats for the destination, then four more and a whole number. Added puts
        // properties right behind this block, so its length must stay fixed.
        WritePosition(archive, entity.Destination);
        archive.WriteFloat(entity.Speed);
        archive.WriteFloat(TurningSpeed);
        archive.WriteFloat(JumpSpeed);
        archive.WriteFloat(0);
        archive.WriteInt32(MoveMode);
    }
}
