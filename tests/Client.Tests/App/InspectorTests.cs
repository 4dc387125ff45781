/*
 * Tests the inspector at two levels. The filter test passes a page's lines straight to
 * InspectorOutline, while the others open the panel by key or by code and click in it. Changes to
 * the role are made on the local server with ChangePlayer and are then looked for in the pages.
 * FinishLoading has to run before the panel's nodes are searched.
 */
using System.IO;
using System.Linq;
using Orrin.Client.App.Inspector;
using Orrin.Client.Login;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Events;

namespace Orrin.Client.Tests.App;

/// <summary>The inspector, with a role of the local server.</summary>
public sealed class InspectorTests : RoleFixture
{
    /// <summary>
    /// The expected entries include the parents of a match, in the order of the outline. The first
    /// row shows that case is ignored.
    /// </summary>
    [Theory]
    [InlineData("Role", "maxflyen", "MaxFlyEnergy 100")]
    [InlineData("Tables", "Pet003", "pet_state_rec 3 rows  ·  PartnerRecordDate", "2 [\"Pet003\", 0, 0, 30, 0, 0]")]
    [InlineData("Tables", "left out", "pet_array_rec 2 rows, 1 left out  ·  PartnerArrayRecordData")]
    [InlineData("Tables", "unheard", "unheard_rec 1 row")]
    [InlineData("Containers", "1500001", "15  MeridianDataView 1 object", "slot 1 BianStone01", "random_pak_rec 1 row", "0 [1500001, 0]")]
    public void TheFilterShowsMatchingLinesBelowTheirParents(string page, string filter, params string[] found)
    {
        ChangePlayer(player =>
        {
            player.Record("pet_array_rec").Add("Pet001");
            // The same key a second time gives the row "2 rows, 1 left out".
            player.Record("pet_array_rec").Add("Pet001");
            player.Record("unheard_rec").Add(1);
        });
        var entries = new InspectorOutline().List(InspectorPages.All.Single(candidate => candidate.Name == page).Lines(), filter);
        Assert.Equal(found, entries.Select(entry => $"{entry.Line.Name} {entry.Line.Value}"));
    }

    [Fact]
    public void MessagesAreRecordedOnceTheInspectorWasOpened()
    {
        var key = new Node("keys").AddComponent<InspectorKey>();
        PressKey(Key.F3);
        FinishLoading();
        // The filter has the focus now, and F3 must close the panel all the same.
        Click(nameof(InspectorPanel), "Filter");
        PressKey(Key.F3);
        Assert.False(UIManager.HasPanel<InspectorPanel>());

        // The panel is closed at this point, so this message is only found if recording goes on
        // without it.
        ChangePlayer(player => player.Set("ChaseName", "Old Gao"));

        InspectorLine message = InspectorPages.All
            .Single(page => page.Name == "Messages").Lines()
            .Single(line => line.Value.Contains("Gao"));
        Assert.Equal("in  OBJECT_PROPERTY", message.Name);
        Assert.Equal(new InspectorLine("ChaseName", "\"Old Gao\""), message.Children!.Last());
        LoginEvents.Fire<SysEventLog>(static log => log.LogString = "recv empty message");
        // The note was fired last and is expected first, so the newest message leads the page.
        Assert.Equal(("in  note", "\"recv empty message\""),
            InspectorPages.All.Single(page => page.Name == "Messages").Lines().Select(line => (line.Name, line.Value)).First());
        key.Destroy();
        FinishLoading();
    }

    [Fact]
    public void ClicksExpandATableDownToItsColumns()
    {
        UIManager.CreatePanel<InspectorPanel>(true, 0);
        FinishLoading();
        Click(nameof(InspectorPanel), "Tab1");
        ClickLine("capital_rec");
        ClickLine("0");
        Assert.NotNull(Line("DataValue"));

        // Closing the table must also hide the columns of its expanded row.
        ClickLine("capital_rec");
        Assert.Null(Line("DataValue"));

        Click(nameof(InspectorPanel), "SaveBtn");
        // The table is collapsed when it is saved, yet its rows are in the file.
        Assert.Contains("  capital_rec 0: [", File.ReadAllText(Path.Combine(Folders.UserData, "World.txt")));

        void ClickLine(string name)
        {
            Area area = Line(name)!.Node.Area!;
            ClickAt(area.ToScreen(area.Rect.Centre));
        }

        // Finds a line by its trimmed name, or returns null when it is not shown. Loading is
        // finished first so that the last click has taken effect.
        Text? Line(string name)
        {
            FinishLoading();
            var texts = new List<Text>();
            NodeOf(nameof(InspectorPanel))!.FindChild("Content")!.GetComponentsBelow(texts);
            return texts.Find(text => text.Node.Name == "Name" && text.Content.Trim() == name);
        }
    }
}
