/*
 * Links players as riders to a carrier and checks both sides: the rider's linkParent, the
 * carrier's linkChilds, and the node that holds the rider's model. Models exist only after
 * PopulatedScene.Show, so the tests decide when a link can take effect. Breaking a link must hand
 * the model back to the rider's own mVisualTrans.
 */
using Orrin.Client.Objects;

namespace Orrin.Client.Tests.Objects;

public sealed class LinkTests : IDisposable
{
    private readonly PopulatedScene _ground = new();

    public void Dispose() => _ground.Dispose();

    [Theory]
    [InlineData("link carrier rider")]
    [InlineData("carrier link rider")]
    [InlineData("rider carrier link")]
    public void LinksAreMadeOnceBothHaveModels(string order)
    {
        var (rider, carrier) = (_ground.AddPlayer(), _ground.AddPlayer());
        foreach (string step in order.Split(' '))
        {
            // Runs before each step, so the link must still be missing when two of the three steps
            // are done.
            Assert.Null(rider.linkParent);
            if (step == "link")
                rider.OnLinkTo(carrier.mstrIdent, default);
            else
                PopulatedScene.Show(step == "rider" ? rider : carrier);
        }
        Assert.Same(carrier, rider.linkParent);
        Assert.Same(carrier.mVisualTrans, rider.mFBX!.Parent);

        rider.UnLink();
        Assert.Empty(carrier.linkChilds);
        Assert.Same(rider.mVisualTrans, rider.mFBX!.Parent);
    }

    [Fact]
    public void ChainedRidersAreLinkedToTheTopCarrier()
    {
        CPlayerObject[] all = [_ground.AddPlayer(), _ground.AddPlayer(), _ground.AddPlayer()];
        Array.ForEach(all, PopulatedScene.Show);
        var (low, middle, top) = (all[0], all[1], all[2]);

        low.OnLinkTo(middle.mstrIdent, default);
        middle.OnLinkTo(top.mstrIdent, default);
        // low was linked before middle had a carrier, so the second link has to move low up to top
        // as well.
        Assert.Equal((top, top), (low.linkParent, middle.linkParent));
        top.OnLinkTo(low.mstrIdent, default); // would close a circle
        Assert.Null(top.linkParent);
    }

    [Fact]
    public void LinksAreRestoredWithTheCarriersModel()
    {
        var (rider, carrier) = (_ground.AddPlayer(), _ground.AddPlayer());
        PopulatedScene.Show(rider);
        PopulatedScene.Show(carrier);
        rider.OnLinkTo(carrier.mstrIdent, default);

        // No second OnLinkTo follows, so the rider has to remember its carrier while the carrier
        // has no model.
        carrier.OnDestroyFBX();
        Assert.Same(rider.mVisualTrans, rider.mFBX!.Parent);
        PopulatedScene.Show(carrier);
        Assert.Same(carrier, rider.linkParent);
        carrier.OnRemoveObjectBefore(true);
        Assert.Null(rider.linkParent);
    }
}
