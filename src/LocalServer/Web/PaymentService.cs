/*
 * Sells any product without payment and confirms each sale once. Sell stores a random receipt with
 * the order's id, and Check takes it out again and reports the order to onPaid. Receipts exist
 * only in memory, so they don't outlive this object.
 */
using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Orrin.LocalServer.Web;

/// <summary>A store where everything is free. It issues receipts and checks them.</summary>
internal sealed class PaymentService(Action<string> onPaid)
{
    private readonly ConcurrentDictionary<string, string> _receipts = [];

    public HttpResponse Sell(HttpRequest request)
    {
        try
        {
            // A missing order becomes an empty text, which is no valid JSON and so ends in the
            // catch below.
            if (JsonNode.Parse(request.Form.GetValueOrDefault("order", "")) is not JsonObject order
                || order["productId"]?.ToString() is not { } product)
                return HttpResponse.NotFound;
            string receipt = RandomNumberGenerator.GetHexString(32, lowercase: true);
            _receipts[receipt] = order["orderId"]?.ToString() ?? "";
            return HttpResponse.Json(new { transId = receipt[..8], transValue = receipt, productid = product, sandbox = "1" });
        }
        catch (JsonException)
        {
            return HttpResponse.NotFound;
        }
    }

    /// <summary>Each receipt is only valid once.</summary>
    public HttpResponse Check(HttpRequest request)
    {
        var form = request.Form;
        // Removes the entry only if receipt and order both match, in one atomic step. Of two
        // simultaneous checks only one succeeds, and a wrong order id leaves the receipt usable.
        bool isValid = _receipts.TryRemove(new(form.GetValueOrDefault("receipt", ""), form.GetValueOrDefault("orderId", "")));
        if (isValid)
            onPaid(form["orderId"]);
        return HttpResponse.Json(new { code = isValid ? "10000" : "102017" });
    }
}
