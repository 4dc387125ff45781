namespace Orrin.Client.Features.Chat;

/// <summary>A line of the chat.</summary>
public sealed class ChatInfo
{
    private const char NoBreakSpace = '\u00A0';

    private string _text = "";

    public ChatType type { get; init; }

    /// <summary>The speaker's name; for the system its label, or empty.</summary>
    public string name { get; init; } = "";

    /// <summary>Stored without line breaks and with no-break spaces only. <see cref="ShownText"/> is the text to display.</summary>
    public string text
    {
        get => _text;
        set => _text = NoBreakSpace + value.Replace("\n", "").Replace(' ', NoBreakSpace);
    }

    public int Level { get; init; }
    public int m_vip { get; init; }
    public int GuildTitle { get; init; }

    /// <summary>The speaker's model: a key of the table of roles.</summary>
    public string modelId { get; set; } = "";
    public string VoiceID { get; init; } = "";
    public int VoiceDate { get; init; }
    public int CountryTitle { get; init; }
    public string guildName { get; init; } = "";
    public int nation { get; init; }

    /// <summary>The receiver of a whisper that the player has sent; empty for all other lines.</summary>
    public string targetName { get; init; } = "";

    /// <summary>Unix time in seconds.</summary>
    public long time { get; set; }

    // Only lines of the cross-server channel have these.
    public string uid { get; init; } = "";
    public int serverID { get; init; }
    public int job { get; init; }
    public int sex { get; init; }

    public int vip => CGameObject.GetClientVip(m_vip);

    public string showTime => time == 0 ? "" : UtilTools.ConverLocSecsToTime(time);

    /// <summary>Whether the player wrote the line. A whisper is recognised by its target, even after a change of names.</summary>
    public bool IsMainPlayer => targetName.Length > 0
        || (ObjectManager.mRole is { } role && (uid.Length > 0 ? uid == role.mstrUid : name == role.Name));

    public bool IsSystem => type is ChatType.System or ChatType.Guild_System or ChatType.Team_System;

    /// <summary>Whether a player wrote the line. A player whose name equals the system's label is recognised by the model.</summary>
    public bool HasSpeaker => !IsSystem && name.Length > 0 && (modelId.Length > 0 || name != TextManager.GetUIString("Chat_BtnSystem"));

    public string ShownText => _text.Replace(NoBreakSpace, ' ').Trim();

    public string ShownName => Text.Escape(name);

    /// <summary>The other player of a private conversation.</summary>
    internal string Partner => targetName.Length > 0 ? targetName : name;

    /// <summary>Whether the line belongs to the conversation with a player. A name typed by hand may differ in case.</summary>
    internal bool IsConversationWith(string player) => Partner.Equals(player, StringComparison.OrdinalIgnoreCase);
}
