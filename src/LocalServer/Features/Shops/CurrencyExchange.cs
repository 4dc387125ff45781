/*
 * Swaps one currency for another: the request names a table row and an amount to pay, and the
 * player gets that amount times the row's rate.
 */
using Orrin.Data.Protocol;
using Orrin.Data.Tables;

namespace Orrin.LocalServer.Features.Shops;

internal sealed class CurrencyExchange : IFeature
{
    public void Register(FeatureTable features) => features.On(CustomHeader.CLIENT_CUSTOMMSG_EXCHANGE_CAPITAL, (player, request) =>
    {
        (int id, int count) = (request.Int(), request.Int());
        // Payment is the last condition because it takes the currency: a bad amount, row or target
        // currency ends the request before anything is paid.
        if (count is < 1 or > Limits.ExchangeAmount || player.World.Tables.Get<CapitalExchangeData>().Find(id) is not { } row
            || Purse.CurrencyNamed(row.DesCapital) is not { } gained
            || !(row.SrcCapital == "CapitalSilver"
                ? Purse.PayGold(player, count)
                : Purse.CurrencyNamed(row.SrcCapital) is { } paid && Purse.Change(player, paid, -count)))
            return;
        Purse.Change(player, gained, (long)count * row.ExchangeRate);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_CAPITAL_EXCHANGE_SUC, gained, count * row.ExchangeRate);
    });
}
