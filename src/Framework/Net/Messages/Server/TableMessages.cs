using System.Security.Cryptography;
using System.Text;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

/// <summary>Names and types of all properties; other messages refer to them by position.</summary>
public sealed class MessageServerPropTable : TMessageBase<MessageServerPropTable>
{
    /// <summary>Sent with the next login, so that the server knows which table the client has.</summary>
    [NotLogged] public string TableMd5 = "";

    /// <summary>A new list for each message, because it is kept after the message has been handled.</summary>
    public List<PropData> PropList = [];

    public override bool Load(LoadArchive loadAr)
    {
        TableMd5 = DigestOf(loadAr);
        if (!loadAr.ReadInt16(out int count))
            return false;

        PropList = [];
        for (; count > 0; count--)
        {
            if (!loadAr.ReadUTF8StringNoLen(out string name) || !loadAr.ReadInt8(out int type))
                return false;
            PropList.Add(new PropData(name, type, 0));
        }
        return true;
    }

    /// <summary>
    /// The MD5 digest of the whole message with its id. The digest is decoded as UTF-8, which loses invalid bytes, but equal tables still
    /// have equal digests.
    /// </summary>
    internal static string DigestOf(LoadArchive loadAr)
        => Encoding.UTF8.GetString(MD5.HashData(loadAr.GetData().AsSpan(0, loadAr.GetLength())));
}

/// <summary>Names and column types of all record tables; other messages refer to them by position.</summary>
public sealed class MessageServerRecordTable : TMessageBase<MessageServerRecordTable>
{
    /// <inheritdoc cref="MessageServerPropTable.TableMd5"/>
    [NotLogged] public string TableMd5 = "";

    /// <inheritdoc cref="MessageServerPropTable.PropList"/>
    public List<RecData> RecList = [];

    public override bool Load(LoadArchive loadAr)
    {
        TableMd5 = MessageServerPropTable.DigestOf(loadAr);
        if (!loadAr.ReadInt16(out int count))
            return false;

        RecList = [];
        for (; count > 0; count--)
        {
            if (!loadAr.ReadUTF8StringNoLen(out string name) || !loadAr.ReadInt16(out int columns))
                return false;

            var record = new RecData { strName = name, nCols = columns };
            for (int column = 0; column < columns; column++)
            {
                if (!loadAr.ReadInt8(out int type) || !record.AddRecColType(column, type))
                    return false;
            }
            RecList.Add(record);
        }
        return true;
    }
}
