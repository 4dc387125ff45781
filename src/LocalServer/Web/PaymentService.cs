using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Orrin.LocalServer.Web;

/// <summary>A store where everything is free: it sells, and knows its receipts again when they are checked.</summary>
internal sealed class PaymentService(Action<string> paid)
{
    private readonly ConcurrentDictionary<string, string> _receipts = [];

    public HttpAnswer Sell(HttpRequest request)
    {
        try
        {
            if (JsonNode.Parse(request.Form.GetValueOrDefault("order", "")) is not JsonObject order
                || order["productId"]?.ToString() is not { } product)
                return HttpAnswer.NotFound;
            string receipt = RandomNumberGenerator.GetHexString(32, lowercase: true);
            _receipts[receipt] = order["orderId"]?.ToString() ?? "";
            return HttpAnswer.Json(new { transId = receipt[..8], transValue = receipt, productid = product, sandbox = "1" });
        }
        catch (JsonException)
        {
            return HttpAnswer.NotFound;
        }
    }

    /// <summary>Each receipt counts once.</summary>
    public HttpAnswer Check(HttpRequest request)
    {
        var form = request.Form;
        bool isGood = _receipts.TryRemove(new(form.GetValueOrDefault("receipt", ""), form.GetValueOrDefault("orderId", "")));
        if (isGood)
            paid(form["orderId"]);
        return HttpAnswer.Json(new { code = isGood ? "10000" : "102017" });
    }
}
