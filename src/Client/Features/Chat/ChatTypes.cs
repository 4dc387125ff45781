namespace Orrin.Client.Features.Chat;

/// <summary>What a link in a line leads to.</summary>
public enum UrlType { Name, Equip, Item, Team, Link, GuildRedPacket, BianStone, Escort, FindRoad }

/// <summary>Where a new link goes.</summary>
public enum UrlAddWay { SendToServer, AddToChatInput, AddToChatPanel }
