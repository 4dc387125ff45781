/*
 * Checks when the banner for newly unlocked functions and skills appears and how it works off the
 * role's FuncOpenQueue. The tests fill that queue, create FuncActivityPanel or replace the role,
 * let time pass and then look at what is left in the queue or whether the banner is on screen. An
 * entry carries a function template, a skill or just an spName, and this decides what is shown
 * together and what goes first. An open panel doesn't mean a visible banner, which is why IsShown
 * looks at TweenRoot.
 */
using System.Linq;
using Orrin.Client.Quests;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Tables;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Quests;

public sealed class UnlockedFunctionTests : RoleFixture
{
    [Fact]
    public void FunctionsUnlockedBeforeAChangeOfSceneAreShownAfterIt()
    {
        // No line here creates the panel: the entry queued before the change has to bring it up
        // once the new role is ready.
        Role.Get<Functions>().FuncOpenQueue.Enqueue(new() { spName = "Leaping" });
        ReplaceRole();
        MakeRoleReady();
        Assert.True(UIManager.HasPanel<FuncActivityPanel>());
    }

    [Fact]
    public void FunctionsUnlockedTogetherShareOneBanner()
    {
        var queue = Role.Get<Functions>().FuncOpenQueue;
        queue.Clear();
        // Four entries are queued and one is left after two seconds, so the three with a template
        // went into one banner, while the one with only an spName waits for its own.
        foreach (var function in TemplateManager.GetTemplateData<FuncActivityData>()!.GetAll().Take(3))
            queue.Enqueue(new() { fat = function });
        queue.Enqueue(new() { spName = "Leaping" });
        UIManager.CreatePanel<FuncActivityPanel>();
        Wait(2);
        Assert.Equal("Leaping", Assert.Single(queue).spName);
    }

    /// <summary>A death closes other windows, but the banner still waits for the end of the fight.</summary>
    [Fact]
    public void ADeathOnlyDelaysTheBanner()
    {
        var queue = Role.Get<Functions>().FuncOpenQueue;
        queue.Clear();
        queue.Enqueue(new() { spName = "Leaping" });
        Role.fightState = 1;
        UIManager.CreatePanel<FuncActivityPanel>();
        Wait(2);
        Assert.False(IsShown());

        // This stands for the death: the panel goes while the entry still waits for the fight to
        // end, so creating the panel again must be enough to show it.
        UIManager.HideAllPanelAboveNormal(false);
        UIManager.CreatePanel<FuncActivityPanel>(); // as in a new scene
        Role.fightState = 0;
        Wait(2);
        Assert.True(IsShown());
        // The banner leaves by itself, without a key or click.
        Wait(6);
        Assert.False(IsShown());
    }

    /// <summary>The window stays open below the loading picture.</summary>
    [Fact]
    public void ABannerCoveredByAChangeOfSceneIsShownAgain()
    {
        var queue = Role.Get<Functions>().FuncOpenQueue;
        queue.Clear();
        queue.Enqueue(new() { spName = "Leaping" });
        UIManager.CreatePanel<FuncActivityPanel>();
        Wait(1);
        Assert.True(IsShown());

        // The banner is interrupted after about a second. The test queues nothing and creates no
        // panel after this, so what appears at the end has to be the same entry, shown anew.
        UIManager.ShowLoadingPanel(true);
        ReplaceRole();
        Wait(5);
        Assert.False(IsShown());
        UIManager.ShowLoadingPanel(false);
        MakeRoleReady();
        Wait(2);
        Assert.True(IsShown());
    }

    /// <summary>The player can use a new skill in the next fight.</summary>
    [Fact]
    public void NewSkillsAreShownFirst()
    {
        var queue = Role.Get<Functions>().FuncOpenQueue;
        queue.Clear();
        queue.Enqueue(new() { spName = "Leaping" });
        // The skill is queued last but has to be taken first, which leaves "Leaping" as the only
        // entry.
        queue.Enqueue(new() { skill = TemplateManager.GetTemplateData<SkillBaseData>()!.GetAll().First().skills[0] });
        bool isMomentShown = false;
        Role.fightState = 1;
        // This asks for its turn before the panel exists, so going by arrival would let it through
        // first. It must still be waiting when the skill has been taken.
        Interruptions.Ask(Speech.Moment, () => isMomentShown = true, static () => { });
        UIManager.CreatePanel<FuncActivityPanel>();
        Wait(1);
        Role.fightState = 0;
        Wait(3);
        Assert.Equal("Leaping", Assert.Single(queue).spName);
        Assert.False(isMomentShown);
    }

    /// <summary>The longest description has 130 characters.</summary>
    [Fact]
    public void ALongDescriptionOfASkillStaysBelowItsIcon()
    {
        var queue = Role.Get<Functions>().FuncOpenQueue;
        queue.Clear();
        // 26 words of four letters and 25 spaces make 129 characters, with gaps where lines can
        // break.
        queue.Enqueue(new() { skill = new() { des = string.Join(' ', Enumerable.Repeat("wind", 26)) } });
        UIManager.CreatePanel<FuncActivityPanel>();
        Wait(2);
        var (icon, words, band) = (AreaOf("NewFunc"), AreaOf("Words"), AreaOf("ImageBg"));
        // Screen Y grows upwards and Rect.Y is the lower edge: the top of the words must lie below
        // the bottom of the icon, and their bottom above that of the band.
        Assert.True(words.ToScreen(new(0, words.Rect.Top)).Y < icon.ToScreen(new(0, icon.Rect.Y)).Y);
        Assert.True(words.ToScreen(new(0, words.Rect.Y)).Y > band.ToScreen(new(0, band.Rect.Y)).Y);
    }

    private static Area AreaOf(string node) => NodeOf(nameof(FuncActivityPanel))!.FindChild(node)!.Area!;

    /// <summary>
    /// False if the panel is missing, has no TweenRoot or keeps it inactive, so it can be asked at
    /// any time.
    /// </summary>
    private static bool IsShown() => UIManager.GetPanelScript<FuncActivityPanel>()?.Node.FindChild("TweenRoot")?.Active == true;
}
