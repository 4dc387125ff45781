using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Data.Protocol;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Client.Tests.Objects;

/// <summary>The sample server, which answers windows on stages.</summary>
public sealed class SampleServerTests : PanelFixture
{
    public SampleServerTests() => AuthoredTables.Register();

    public override void Dispose()
    {
        SampleRole.Leave();
        base.Dispose();
    }

    [Fact]
    public void AnswersInTheNextFrame()
    {
        string answers = "";
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_TEAM, request => answers += $"{request.Int()} {request.WideText()};");
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_TEAM, DayOfWeek.Friday, request => answers += $"Friday {request.Long()};");
        Assert.True(GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TEAM, 8, WideStr.Make("Quill")));
        Assert.True(GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TEAM, DayOfWeek.Friday, 7L));
        // No handler is registered for this header, yet sending succeeds and the request is logged
        // below.
        Assert.True(GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RIDE, true));
        Assert.Equal("", answers);
        Wait(0.01);
        Assert.Equal("8 Quill;Friday 7;", answers);
        // The log writes values in wire form: Friday becomes 5, true becomes 1, and text is
        // quoted.
        Assert.Equal(["CLIENT_CUSTOMMSG_TEAM 8 \"Quill\"", "CLIENT_CUSTOMMSG_TEAM 5 7", "CLIENT_CUSTOMMSG_RIDE 1"], SampleServer.Requests);
    }

    [Fact]
    public void SendsRowsAndItemsToTheRole()
    {
        var money = SampleRole.Enter().Get<Purse>().moneyData;
        SampleServer.AddRow(DataViewRecordNameDefine.MoneyDataRecordId, 0, (int)MoneyRecordData.CapitalType.CAPITAL_COPPER, 1200L);
        SampleServer.AddRow(DataViewRecordNameDefine.MoneyDataRecordId, 0, (int)MoneyRecordData.CapitalType.CAPITAL_Gold, 30L);
        SampleServer.AddItem<PackageDataView>(4, ("Config", "Item1010003"), ("Amount", 5));
        // The two rows differ in capital type, which decides whether an amount lands in MCopper or
        // MGold.
        Assert.Equal((1200, 30), (money.MCopper, money.MGold));
        Assert.Equal(5, Instance.Get<PackageDataView>()!.GetPackItemByIndex(4)!.stackNumber);
    }
}
