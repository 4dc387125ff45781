/*
 * Checks lookups that turn game values into names of pictures or filled-in texts. Some depend only
 * on their arguments, others on tables, which a test replaces with a TestTable until it ends.
 * Unknown values mostly give an empty text or a fallback instead of an exception. The player's
 * role is static, so Dispose clears it after each case.
 */
using Orrin.Client.Objects;
using Orrin.Client.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Tables;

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
    public void PortraitsDependOnCareerAndSex(int career, int sex, string portrait) =>
        Assert.Equal("Textures/Interface/Head/" + portrait, UtilTools.GetPhotoByJobAndSex(career, sex));

    [Theory]
    [InlineData(2, 1, "jyw_04")]
    [InlineData(1, 5, "wl_05")]
    [InlineData(2, 0, "")]
    [InlineData(1, 6, "")]
    public void OfficesOfNationsHaveEmblems(int nation, int post, string emblem) =>
        Assert.Equal(emblem, UtilTools.GetNationPostSpriteName(nation, post));

    [Theory]
    [InlineData(-1, "vip00", "vip1")]
    [InlineData(0, "vip00", "vip1")]
    [InlineData(8, "vip08", "vip8")]
    [InlineData(9, "vip00", "vip1")]
    public void VipLevelsHaveNamesAndIcons(int level, string name, string icon)
    {
        // Levels outside 0 to 8 are treated like 0. Names have two digits, and level 0 shares its
        // icon with level 1.
        Assert.Equal(name, UtilTools.GetVipName(level));
        Assert.Equal(icon, UtilTools.GetVipIconName(level));
    }

    [Fact]
    public void NobodyIsThePlayerBeforeTheRoleHasAnId()
    {
        Assert.False(UtilTools.Self("7"));
        Assert.False(UtilTools.RelaSameCampByRole(-1));

        ObjectManager.mRole = new CRoleObject();
        // The role exists but has no id yet, and an empty id must not match it.
        Assert.False(UtilTools.Self(""));
        ObjectManager.mRole.mstrUid = "7";
        Assert.True(UtilTools.Self("7"));
    }

    [Fact]
    public void ThePotionsIconDependsOnTheVipLevel()
    {
        using var table = new TestTable<VipRightData>(new TplVipRight { ID = "potion_quality", valueArray = ["0", "1.4", "1.5", "x"] });
        // The level is an index into the values, which are rounded: 1.4 becomes 1 and 1.5 becomes
        // 2. A value of 0, an unreadable one and a level past the end give no icon.
        Assert.Equal(["", "Skill_HP", "Skill_HP2", "", ""], Array.ConvertAll([0, 1, 2, 3, 4], UtilTools.GetHpSpriteByVipLevel));
    }

    [Fact]
    public void HeadIconsDependOnCareerAndSex()
    {
        using var table = new TestTable<RoleInfoData>(new RoleInfoTpl { Id = "a", Job = 1, Sex = 1, Icon = "head" });
        // The table has no row for sex 2, so the second result is empty.
        Assert.Equal(("head", ""), (UtilTools.GetSpriteName(1, 1), UtilTools.GetSpriteName(1, 2)));
    }

    [Fact]
    public void FillsNumbersIntoSkillDescriptions()
    {
        using var table = new TestTable<SkillDescPackData>(
            new SkillDescPack { Id = "1", strA = "10", strB = "2" },
            new SkillDescPack { Id = "2", strA = "15", strB = "3" },
            new SkillDescPack { Id = "3", strA = "15", strB = "4" },
            new SkillDescPack { Id = "short", strA = "99" });

        // No texts are loaded, so the description is its own key.
        string With(string a, string b) => $"{a} for {b}s";
        string Green(string text) => LabelTool.GreenString(text);
        string Red(string text) => LabelTool.RedString(text);
        const string description = "{0} for {1}s";

        Assert.Equal(With(Green("10"), Green("2")), UtilTools.SkillDesc(description, "1"));
        // With two rows, the current numbers are green and the next ones follow in red brackets.
        Assert.Equal(With(Green("10") + Red("(15)"), Green("2") + Red("(3)")), UtilTools.SkillDesc(description, "1", "2", open: true));
        // The first number is 15 in both rows, so only the second shows its next value.
        Assert.Equal(With(Green("15"), Green("3") + Red("(4)")), UtilTools.SkillDesc(description, "2", "3", open: true));
        // A skill that isn't open shows its current numbers in red and nothing of the next row.
        Assert.Equal(With(Red("10"), Red("2")), UtilTools.SkillDesc(description, "1", "short", open: false));
        // With a next row, an unknown current one gives an empty text. Without one, the
        // description comes back with its placeholders.
        Assert.Equal("", UtilTools.SkillDesc(description, "none", "2", open: true));
        Assert.Equal(description, UtilTools.SkillDesc(description, "none"));
        Assert.Equal(description, UtilTools.SkillDesc(description, "short"));
    }
}
