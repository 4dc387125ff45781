/*
 * Decodes the server's messages with text, and the menu of an object. The single texts are read
 * with ReadWideStrNoLen, as the last field of their message. Menu entries use ReadWideStr instead,
 * because more entries can follow each text. A failed read ends Load with false.
 */
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

public sealed class MessageServerWorldInfo : TMessageBase<MessageServerWorldInfo>
{
    public int InfoType;
    public string Info = "";

    public override bool Load(LoadArchive loadAr) => loadAr.ReadInt16(out InfoType) && loadAr.ReadWideStrNoLen(out Info);
}

/// <summary>An object says something.</summary>
public sealed class MessageServerSpeech : TMessageBase<MessageServerSpeech>
{
    public ObjectID Speecher;
    public string Content = "";

    public override bool Load(LoadArchive loadAr) => loadAr.ReadObject(out Speecher) && loadAr.ReadWideStrNoLen(out Content);
}

public sealed class MessageServerSysInfo : TMessageBase<MessageServerSysInfo>
{
    public int InfoType;
    public string Content = "";

    public override bool Load(LoadArchive loadAr) => loadAr.ReadInt16(out InfoType) && loadAr.ReadWideStrNoLen(out Content);
}

public sealed class MessageServerWarning : TMessageBase<MessageServerWarning>
{
    public int WarningType;
    public string WarningInfo = "";

    public override bool Load(LoadArchive loadAr) => loadAr.ReadInt16(out WarningType) && loadAr.ReadWideStrNoLen(out WarningInfo);
}

/// <summary>A message from the game's staff.</summary>
public sealed class MessageServerGMCC : TMessageBase<MessageServerGMCC>
{
    public int Id;
    public string Name = "";
    public string Info = "";

    /// <summary>
    /// The size of the name comes from NameField.SizeInBytes and not from the message, and Info
    /// takes what follows it.
    /// </summary>
    public override bool Load(LoadArchive loadAr)
        => loadAr.ReadInt32(out Id)
        && loadAr.ReadUnicodeLen(out Name, NameField.SizeInBytes)
        && loadAr.ReadWideStrNoLen(out Info);
}

/// <summary>The menu that an object offers.</summary>
public sealed class MessageServerMenu : TMessageBase<MessageServerMenu>
{
    public ObjectID ObjId;

    /// <summary>A new list each time: the object model keeps it.</summary>
    public List<MenuData> Menus = [];

    public override bool Load(LoadArchive loadAr)
    {
        if (!loadAr.ReadObject(out ObjId) || !loadAr.ReadInt16(out int count))
            return false;

        // Replaced only once the identity and the count have been read; a failure before this
        // leaves the former list in place.
        Menus = [];
        // A count of zero or less gives an empty menu, and Load still succeeds.
        for (; count > 0; count--)
        {
            var entry = new MenuData();
            if (!loadAr.ReadInt8(out entry.nType) || !loadAr.ReadInt16(out entry.nMark) || !loadAr.ReadWideStr(out entry.info))
                return false;
            // An entry joins the list only when its type, mark and text were all read.
            Menus.Add(entry);
        }
        return true;
    }
}

public sealed class MessageServerMenuClear : TMessageBase<MessageServerMenuClear>
{
    /// <summary>
    /// The message has no fields, so there is nothing to read that could fail.
    /// </summary>
    public override bool Load(LoadArchive loadAr) => true;
}
