namespace Orrin.Client.Features.Chat;

/// <summary>A line of the chat.</summary>
public sealed class ChatInfo
{
    private const char NoBreakSpace = '\u00A0';

    private string _text = "";

    public ChatType type { get; init; }

    /// <summary>Who says it, or the label of a channel.</summary>
    public string name { get; init; } = "";

    /// <summary>
    /// Kept in one piece: without line breaks, and with spaces that no line breaks at. <see cref="ShownText"/> is for the eye.
    /// </summary>
    public string text
    {
        get => _text;
        set => _text = NoBreakSpace + value.Replace("\n", "").Replace(' ', NoBreakSpace);
    }

    public int Level { get; init; }
    public int m_vip { get; init; }
    public int GuildTitle { get; init; }

    /// <summary>The looks of who says it: a key of the table of roles.</summary>
    public string modelId { get; set; } = "";
    public string VoiceID { get; init; } = "";
    public int VoiceDate { get; init; }
    public int CountryTitle { get; init; }
    public string guildName { get; init; } = "";
    public int nation { get; init; }

    /// <summary>To whom the player has said it; empty for all but his own private lines.</summary>
    public string targetName { get; init; } = "";

    /// <summary>In seconds, as the server counts them.</summary>
    public long time { get; set; }

    // Only players of other servers have these.
    public string uid { get; init; } = "";
    public int serverID { get; init; }
    public int job { get; init; }
    public int sex { get; init; }

    public int vip => CGameObject.GetClientVip(m_vip);

    public string showTime => time == 0 ? "" : UtilTools.ConverLocSecsToTime(time);

    /// <summary>Whom he has whispered to, only he knows: also under the name that he had then.</summary>
    public bool IsMainPlayer => targetName.Length > 0
        || (ObjectManager.mRole is { } role && (uid.Length > 0 ? uid == role.mstrUid : name == role.Name));

    public bool IsSystem => type is ChatType.System or ChatType.Guild_System or ChatType.Team_System;

    /// <summary>Said by a player, to whom one can answer. Only players have looks, even one who calls himself like the system.</summary>
    public bool HasSpeaker => !IsSystem && name.Length > 0 && (modelId.Length > 0 || name != TextManager.GetUIString("Chat_BtnSystem"));

    public string ShownText => _text.Replace(NoBreakSpace, ' ').Trim();

    /// <summary>The name, whatever its owner has put into it.</summary>
    public string ShownName => Text.Escape(name);

    /// <summary>Whom the player would answer.</summary>
    internal string Partner => targetName.Length > 0 ? targetName : name;

    /// <summary>Whether it belongs to the talk with a player. Who writes to him by hand may have used small letters.</summary>
    internal bool IsTalkWith(string player) => Partner.Equals(player, StringComparison.OrdinalIgnoreCase);
}
