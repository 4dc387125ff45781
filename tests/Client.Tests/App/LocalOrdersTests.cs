/*
 * Checks that LocalOrders takes over orders from the preferences while there is no file, but not
 * once a damaged file exists.
 */
using System.IO;
using Orrin.Client.App;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.App;

public sealed class LocalOrdersTests : IDisposable
{
    private readonly string _file = Path.Combine(Folders.UserData, "orders.json");

    public void Dispose()
    {
        Preferences.Delete("LocalOrder");
        File.Delete(_file + ".damaged");
    }

    /// <summary>The game server has confirmed them long ago.</summary>
    [Fact]
    public void ADamagedFileDoesNotBringBackOrdersOfAnEarlierVersion()
    {
        Preferences.Set("LocalOrder", """{ "infos": [{ "orderId": "old" }] }""");
        Assert.Single(LocalOrders.Read().infos);
        File.WriteAllText(_file, "{");
        // The first read meets the damaged file, the second whatever the first one left in its
        // place.
        for (int i = 0; i < 2; i++)
            Assert.Empty(LocalOrders.Read().infos);
    }
}
