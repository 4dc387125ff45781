/*
 * Two events, a loaded scene and a changed PropFunctionState, lead to the same check, and a flag
 * in the player's notes keeps the letters from going out again after the first success.
 */
using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Sends the first letters to players who have unlocked the mail.</summary>
internal sealed class FirstLetters : IFeature
{
    private sealed class Welcome
    {
        public bool IsWritten { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnSceneLoaded(SendOnce);
        features.OnChanged(ObjPropDefine.PropFunctionState, SendOnce);
    }

    private static void SendOnce(Player player)
    {
        Welcome welcome = player.Notes<Welcome>();
        // The flag stays unset while the mail is locked, so a later event tries again.
        if (welcome.IsWritten || player.Traveller is not null || !Functions.IsUnlocked(player, "Mail"))
            return;
        welcome.IsWritten = true;
        Letters.Send(player, "letter_gossip", sender: "Bren Ashdown");
        Letters.Send(player, "letter_name", $"letter_name_text,{player.Name}", sender: "Quill");
        // The career becomes part of the item id: 2 gives Equip2105001:1.
        Letters.Send(player, "letter_sword", awards: $"Equip{player.Career}105001:1", sender: "Tea Seller Hua");
        Letters.Send(player, "letter_welcome", $"letter_welcome_text,{player.Name}", "CapitalCopper:500,Item1010001:3", "Old Wei");
    }
}
