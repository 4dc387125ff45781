using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>What somebody has trained and learned counts in a fight, and is what the windows say of it.</summary>
public sealed class TrainedTests : PlayedRole
{
    private const string Stroke = "11101";

    [Theory]
    [InlineData(1, 0)]
    [InlineData(5, 0)]
    [InlineData(10, 2)]
    public void ASkillDoesWhatItsDescriptionSays(int level, int more)
    {
        const string skill = "12101";
        Monster boar = Face();
        int percent = Ask(player =>
        {
            player.Container(DataViewRecordNameDefine.SKILLVIEWID).Items.First(static known => known.Get(ObjPropDefine.PropConfig, "") == skill).Set("Level", level);
            player.Set(ObjPropDefine.IncreaseSkillLevel, more);
            return TemplateUtilTools.IntParse(player.World.Tables.Get<SkillDescPackData>().Find($"{skill}_{level + more}")!.strA);
        });
        Assert.Equal(percent, Math.Round(100.0 * WoundBy(skill, boar) / WoundBy(Stroke, boar)));
    }

    /// <summary>A monster that bears everything, and a player whose blows are all alike.</summary>
    private Monster Face() => Ask(static player =>
    {
        player.Set(ObjPropDefine.PropMinAttack, 1_000_000);
        player.Set(ObjPropDefine.PropMaxAttack, 1_000_000);
        var boar = (Monster)player.World.Summon("beast_boar", player.Scene!, player.Place with { X = player.Place.X + 2 });
        boar.Set(ObjPropDefine.PropMaxHP, 1_000_000_000_000);
        boar.Heal(boar.MaxHP);
        return boar;
    });

    /// <summary>The least of some wounds is neither a miss nor critical.</summary>
    private long WoundBy(string skill, Monster boar)
    {
        var wounds = new List<long>();
        for (int cast = 0; cast < 4; cast++)
        {
            Change(static player => player.Record(DataViewRecordNameDefine.CoolDownId).Clear());
            Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, skill, 0f, 0f, 0f, 0f, 0f, boar.Id, 0);
            for (int blow = 1; blow <= 4; blow++)
            {
                long before = Ask(_ => boar.HP);
                Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, skill, 0L, blow, 1, boar.Id, 0);
                wounds.Add(before - Ask(_ => boar.HP));
            }
        }
        return wounds.Where(static wound => wound > 0).Min();
    }
}
