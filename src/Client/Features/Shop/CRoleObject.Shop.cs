using Orrin.Client.Messages;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The version of what real money can buy, as the role knows it.</summary>
    public long payShopVersion;

    private static void RequestCommerce() => MessageHandler.OnCommerceList(0);

    private void InitAuction() => Unbuilt.Here();

    /// <summary>The server's clock is known: tells for how long the gift after a defeat is still on sale.</summary>
    private void CorrectDeathGiftTime() => Unbuilt.Here();
}
