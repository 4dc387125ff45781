/*
 * Defines one setter for each field that a table of players can fill. A record class lists setters
 * in its table's column order, and FriendBaseRecordData uses the column number as the index into
 * that list, both when it loads a row and when a single cell changes. A setter's place in the list
 * therefore decides which cell it gets.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Friends;

/// <summary>Copies a table cell into its field.</summary>
public delegate void FriendColumn(FriendRecordItem item, Value cell);

/// <summary>The columns of all tables with <see cref="FriendRecordItem"/> rows. Each table has its own selection and order.</summary>
internal static class FriendColumns
{
    /// <summary>
    /// Holds the place of a column that isn't read. In the enemy table it stands at index 8 and so
    /// keeps Online at 9; without it, each later setter would read the cell before its own.
    /// </summary>
    public static readonly FriendColumn Unused = (_, _) => { };
    public static readonly FriendColumn Id = (item, cell) => item.id = cell.GetString();
    /// <summary>
    /// Tables with the default key take it from column 1, whatever setter is listed there, so the
    /// name belongs at index 1.
    /// </summary>
    public static readonly FriendColumn Name = (item, cell) => item.name = cell.GetString();
    public static readonly FriendColumn Level = (item, cell) => item.level = cell.GetInt32();
    public static readonly FriendColumn Country = (item, cell) => item.country = cell.GetInt32();
    public static readonly FriendColumn Job = (item, cell) => item.job = cell.GetInt32();
    public static readonly FriendColumn Sex = (item, cell) => item.sex = cell.GetInt32();
    public static readonly FriendColumn Power = (item, cell) => item.power = cell.GetInt32();
    public static readonly FriendColumn GuildName = (item, cell) => item.guildname = cell.GetString();
    /// <summary>
    /// Stores the raw level; FriendRecordItem.vipLevel limits it on reading.
    /// </summary>
    public static readonly FriendColumn Vip = (item, cell) => item._vipLevel = cell.GetInt32();
    /// <summary>
    /// FriendBaseRecordData compares a changed column's setter with this field to raise
    /// OnlineChange. A table that listed another delegate for the same cell would not raise it.
    /// </summary>
    public static readonly FriendColumn Online = (item, cell) => item.online = cell.GetInt32();
    public static readonly FriendColumn LastTime = (item, cell) => item.lastTime = cell.GetInt64();
    public static readonly FriendColumn IntimacyLevel = (item, cell) => item.intimacyLevel = cell.GetInt32();
    public static readonly FriendColumn IntimacyExp = (item, cell) => item.intimacyExp = cell.GetInt32();
    public static readonly FriendColumn SumFlower = (item, cell) => item.sumFlower = cell.GetInt32();
    public static readonly FriendColumn WeekFlower = (item, cell) => item.weekFlower = cell.GetInt32();
    public static readonly FriendColumn SendFlower = (item, cell) => item.sendFlower = cell.GetInt32();
    public static readonly FriendColumn ReceiveFlower = (item, cell) => item.receiveFlower = cell.GetInt32();
    public static readonly FriendColumn TeamId = (item, cell) => item.teamID = cell.GetInt32();
    public static readonly FriendColumn Relation = (item, cell) => item.relation = cell.GetInt32();
    public static readonly FriendColumn Appellation = (item, cell) => item.appellation = cell.GetString();
    /// <summary>
    /// Compared with UtilTools.tick: a value at or below it means that the friend can be called
    /// now.
    /// </summary>
    public static readonly FriendColumn NextCall = (item, cell) => item.sowrnAisTime = cell.GetInt64();
    public static readonly FriendColumn Hatred = (item, cell) => item.hatred = cell.GetInt32();
    public static readonly FriendColumn Time = (item, cell) => item.time = cell.GetInt64();
}
