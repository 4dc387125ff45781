/*
 * Compares what descriptions tell the player with the rules that the local server applies. The
 * client's tables come from the content folder and the server's from its Server subfolder, so a
 * number changed on one side alone shows up here. Each test selects the ids of the rows that
 * disagree and expects none.
 */
using System.Globalization;
using System.IO;
using System.Linq;
using System.Text.RegularExpressions;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.Client.Tests.Tables;

public class DescriptionTests
{
    private static readonly TableSource s_game = new(AuthoredTables.Content);
    private static readonly TableSource s_rules = new(Path.Combine(AuthoredTables.Content, "Server"));

    [Fact]
    public void SkillsHaveNumbersForAllTheirLevels()
    {
        // Each piece of equipment can raise all skills by a level.
        int maxLevel = s_game.Get<SkillLvUpData>().GetAll().Max(static step => step.lv) + s_game.Get<SoulPosCfgData>().GetAll().Length;
        // Pairs each skill of index 4 or less with each level from 1 to maxLevel, since a
        // description row exists per level.
        var trained = s_game.Get<SkillBaseData>().GetAll()
            .SelectMany(static career => career.skills.Where(static skill => skill.index <= 4))
            .SelectMany(skill => Enumerable.Range(1, maxLevel).Select(level => (Skill: skill.oldSkillID, Level: level, Text: skill.des)));
        // Partner skills without a server rule are left out. Their text key is composed from the
        // id.
        var partners = s_game.Get<PartnerSkillData>().GetAll()
            .Where(static skill => s_rules.Get<SkillRules>().Find(skill.skillID) is not null)
            .Select(static skill => (Skill: skill.skillID, Level: skill.skillLevel, Text: "Des" + skill.skillID));
        // A missing row fails first, so the later checks can use it. Then three counts must agree:
        // the numbers that the rule describes, the filled columns (two if strB has text, otherwise
        // one) and the placeholders in the text.
        Assert.Empty(trained.Concat(partners)
            .Where(static skill => s_game.Get<SkillDescPackData>().Find($"{skill.Skill}_{skill.Level}") is not { } row
                || s_rules.Get<SkillRules>().Of(skill.Skill).Described.Length != (row.strB.Length > 0 ? 2 : 1)
                || s_rules.Get<SkillRules>().Of(skill.Skill).Described.Length != Regex.Count(TextOf(skill.Text), @"\{\d\}"))
            .Select(static skill => $"{skill.Skill} at level {skill.Level}"));
    }

    [Fact]
    public void PassiveSkillsAndBuffsGrantWhatTheirTextsSay()
    {
        // An id such as "1201_12" is split into skill 1201 and level 12; other ids are skipped.
        // The step must grant exactly one value, equal to strA.
        Assert.Empty(s_game.Get<SkillDescPackData>().GetAll()
            .Where(static row => row.Id.Split('_') is [var id, var level] && int.TryParse(id, out int skill)
                && s_game.Get<PassiveSkillLvUpData>()
                    .GetPassivitySkillGradeInfo(skill, int.Parse(level, CultureInfo.InvariantCulture)) is { } step
                && !step.attrValues.Select(static value => $"{value}").SequenceEqual([row.strA])).Select(static row => row.Id));
        // The first percentage in the text must be the sum of the three rates: "15%" fits 10 + 5 +
        // 0. Texts without a percentage are skipped.
        Assert.Empty(s_rules.Get<BuffRules>().GetAll()
            .Where(static buff => Regex.Match(TextOf(buff.Id + "_des"), @"(\d+)%") is { Success: true } match
                && match.Groups[1].Value != $"{buff.AttackRate + buff.DefendRate + buff.Critical}").Select(static buff => buff.Id));
    }

    /// <summary>
    /// A missing text becomes empty. It then has no placeholders, which fails a skill, and no
    /// percentage, which skips a buff.
    /// </summary>
    private static string TextOf(string key) => s_game.Get<UiStringData>().Find(key)?.Value ?? "";
}
