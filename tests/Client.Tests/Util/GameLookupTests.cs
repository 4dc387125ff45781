using Orrin.Client.Objects;
using Orrin.Client.Role;
using Orrin.Client.Util;

namespace Orrin.Client.Tests.Util;

public sealed class GameLookupTests : IDisposable
{
    public void Dispose() => ObjectManager.mRole = null;

    [Theory]
    [InlineData(1, 1, "hero02")]
    [InlineData(1, 0, "hero05")]
    [InlineData(2, 1, "hero01")]
    [InlineData(2, 2, "hero04")]
    [InlineData(7, 1, "hero03")]
    [InlineData(7, 2, "hero06")]
    public void PortraitsByJobAndSex(int job, int sex, string portrait) =>
        Assert.Equal("Textures/Interface/Head/" + portrait, UtilTools.GetPhotoByJobAndSex(job, sex));

    [Theory]
    [InlineData(2, 1, "jyw_04")]
    [InlineData(1, 5, "wl_05")]
    [InlineData(2, 0, "")]
    [InlineData(1, 6, "")]
    public void EmblemsOfNationPosts(int nation, int post, string emblem) =>
        Assert.Equal(emblem, UtilTools.GetNationPostSpriteName(nation, post));

    [Theory]
    [InlineData(-1, "vip00", "vip1")]
    [InlineData(0, "vip00", "vip1")]
    [InlineData(8, "vip08", "vip8")]
    [InlineData(9, "vip00", "vip1")]
    public void VipLevels(int level, string name, string icon)
    {
        Assert.Equal(name, UtilTools.GetVipName(level));
        Assert.Equal(icon, UtilTools.GetVipIconName(level));
    }

    [Fact]
    public void NobodyIsThePlayerBeforeTheRoleIsThere()
    {
        Assert.False(UtilTools.Self("7"));
        Assert.False(UtilTools.RelaSameCampByRole(-1));

        ObjectManager.mRole = new CRoleObject();
        Assert.False(UtilTools.Self(""));
        ObjectManager.mRole.mstrUid = "7";
        Assert.True(UtilTools.Self("7"));
    }
}
