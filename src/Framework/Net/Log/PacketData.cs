/*
 * Extends a log line with the variable part of a server message, as readable text. AppendData
 * picks the layout by message type, and the other methods read the bytes in exactly the order in
 * which they were sent, with names and types from PropertyTables and RecordTables. Each returns
 * false as soon as something can't be read, which ends the whole chain, because the position of
 * the following values is then unknown.
 */
using System.Text;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Log;

/// <summary>
/// Appends the properties, rows and cells of a message. It uses its own reader, because the object model still has to read them.
/// </summary>
internal static class PacketData
{
    /// <summary>
    /// Expects a loaded message whose reader stands at the start of this data. Only the new reader
    /// moves, so the position of rest is unchanged afterwards.
    /// </summary>
    public static StringBuilder AppendData(this StringBuilder line, IMessage msg, LoadArchive rest)
    {
        var ar = new LoadArchive(rest.GetData(), rest.GetLength());
        ar.Seek(rest.GetOffset());
        // Where the message object already holds the count, it is passed on. The scene and object
        // property messages still have it in the data, so it is read from there.
        bool isValid = msg switch
        {
            MessageServerEntryScene scene => line.AppendProperties(ar, scene.PropCount),
            MessageServerAddObject added => line.AppendProperties(ar, added.PropCount),
            MessageServerCreateView view => line.AppendProperties(ar, view.PropCount),
            MessageServerViewProperty view => line.AppendProperties(ar, view.PropCount),
            MessageServerViewAddObject item => line.AppendProperties(ar, item.PropCount),
            MessageServerSceneProperty or MessageServerObjectProperty => line.AppendCountedProperties(ar),
            MessageServerMutilObjectProp objects => line.AppendObjects(ar, objects.Count, hasPosition: false),
            MessageServerMutilObjectAdd objects => line.AppendObjects(ar, objects.Count, hasPosition: true),
            MessageServerRecordAddRow record => line.AppendRows(ar, record),
            MessageServerRecordGrid record => line.AppendCells(ar, record),
            _ => true,
        };
        // What was read before the damage stays in the line and shows how far the data made sense.
        return isValid ? line : line.Append(" ... damaged");
    }

    /// <summary>
    /// Each object is its identity, then its position if the message has one, then its own property
    /// count and properties.
    /// </summary>
    private static bool AppendObjects(this StringBuilder line, LoadArchive ar, int count, bool hasPosition)
    {
        for (int i = 0; i < count; i++)
        {
            if (!ar.ReadObject(out ObjectID id))
                return false;
            line.Append(" | ").AppendValue(id);
            if (hasPosition && !line.AppendPosition(ar))
                return false;
            if (!line.AppendCountedProperties(ar))
                return false;
        }
        return true;
    }

    private static bool AppendPosition(this StringBuilder line, LoadArchive ar)
    {
        var post = new OuterPost();
        var dest = new OuterDest();
        // The destination follows the position directly and is only read if that succeeded. Both
        // are appended either way.
        bool isValid = post.initOuterPost(ar) && dest.initOuterDest(ar);
        line.AppendValue(post).AppendValue(dest);
        return isValid;
    }

    private static bool AppendCountedProperties(this StringBuilder line, LoadArchive ar)
        => ar.ReadInt16(out int count) && line.AppendProperties(ar, count);

    /// <summary>
    /// A property is a 16-bit index and a value whose size depends on its type, so an index missing
    /// from the table makes the rest unreadable. With HP at index 0, the bytes for 0 and a value
    /// become " HP=" and that value. A count of 0 is valid and appends nothing.
    /// </summary>
    private static bool AppendProperties(this StringBuilder line, LoadArchive ar, int count)
    {
        for (int i = 0; i < count; i++)
        {
            if (!ar.ReadInt16(out int index) || !PropertyTables.Instance.GetPropByIndex(index, out PropData property))
                return false;
            line.Append(' ').Append(property.strName).Append('=');
            if (!line.AppendTyped(ar, property.nType))
                return false;
        }
        return true;
    }

    /// <summary>
    /// Rows carry neither row numbers nor column numbers: 2 rows of a record with 3 columns are 6
    /// values in a row, each typed by its column.
    /// </summary>
    private static bool AppendRows(this StringBuilder line, LoadArchive ar, MessageServerRecordAddRow msg)
    {
        if (!RecordTables.Instance.GetRecByIndex(msg.Index, out RecData? record))
            return false;
        line.Append(' ').Append(record.strName);
        for (int row = 0; row < msg.Rows; row++)
        {
            line.Append(" |");
            for (int column = 0; column < record.nCols; column++)
            {
                line.Append(' ');
                if (!line.AppendTyped(ar, record.GetColType(column)))
                    return false;
            }
        }
        return true;
    }

    /// <summary>
    /// Unlike whole rows, each cell names its place: a 16-bit row and an 8-bit column, then the
    /// value. Row 4, column 2 starts with " [4,2]=", which is already in the line if the value then
    /// turns out to be damaged.
    /// </summary>
    private static bool AppendCells(this StringBuilder line, LoadArchive ar, MessageServerRecordGrid msg)
    {
        if (!RecordTables.Instance.GetRecByIndex(msg.Index, out RecData? record))
            return false;
        line.Append(' ').Append(record.strName);
        for (int i = 0; i < msg.Count; i++)
        {
            if (!ar.ReadInt16(out int row) || !ar.ReadInt8(out int column))
                return false;
            line.Append(" [").Append(row).Append(',').Append(column).Append("]=");
            if (!line.AppendTyped(ar, record.GetColType(column)))
                return false;
        }
        return true;
    }

    /// <summary>
    /// Reads one value of the given type. It is released only after its text is in the line; if
    /// parsing fails, nothing is appended or released.
    /// </summary>
    private static bool AppendTyped(this StringBuilder line, LoadArchive ar, int type)
    {
        if (!ServerDataHelper.InnerParsePropValue(ar, type, out Value? value))
            return false;
        line.AppendValue(value);
        value.Release();
        return true;
    }
}
