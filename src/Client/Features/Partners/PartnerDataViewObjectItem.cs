namespace Orrin.Client.Features.Partners;

/// <summary>One of the player's partners.</summary>
public sealed partial class PartnerDataViewObjectItem;
