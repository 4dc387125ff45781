using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Objects;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Client.Tests.Tables;
using Orrin.Data.Tables;
using Orrin.Framework.Objects;
using Orrin.Framework.Tests;
using Orrin.Framework.Tools;
using Orrin.LocalServer;
using Orrin.LocalServer.Tests;

namespace Orrin.Client.Tests.Records;

/// <summary>The game's views against what the local server says of a new role.</summary>
public sealed class NewRoleTests : IDisposable
{
    /// <summary>The bag, clothes, skills, buffs, mounts and marks.</summary>
    private static readonly string[] s_containers = ["17", "1", "7", "8", "11", "21"];

    private readonly GameServer _server = new();
    private readonly GameClient _client = new();

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
        ObjectManager.mRole = null;
    }

    [Fact]
    public void ANewRoleHasWhatItNeeds()
    {
        AuthoredTables.Register();
        _client.Connect(_server.ListAddress);
        _client.Play("Wei");
        _client.Until(() => Array.TrueForAll(s_containers, view => _client.Core.GetView(view)?.ObjectCount() > 0));
        using var log = new LogCapture();

        CRoleObject role = Mirror(_client.Player!);

        Assert.Empty(log.Errors);
        Assert.True(role.moneyData.MCopper > 0);
        Assert.True(role.taskRecordData.GetMainTask().isRuning);
        Assert.Equal(8, role.equipRecordData.GetAllData().Count);
        Assert.NotEmpty(role.passiveSkillRecordData.GetPassiveSkillInfoList());
        Assert.True(RoleEquipmentInfo.GetEquipDataByIndex(1)!.battleAbility > 0);
        Assert.NotEmpty(Instance.Get<PackageDataView>()!.GetCertainKindOfItems(ItemInfoType.Equip));
        Assert.True(Instance.Get<PackageDataView>()!.FreePackBoxCount > 0);
        Assert.NotNull(Instance.Get<SkillDataView>()!.GetSkillByIndex(1));
        Assert.Single(Instance.Get<BufferDataView>()!.buffDataViewObjectItems);
        Assert.NotNull(Instance.Get<MountDataView>()!.GetActiveRemoteMount());
        Assert.Contains(Client.Tables.TemplateManager.GetTemplateData<MarkData>()!.GetAll(), mark => mark.isHave);
    }

    /// <summary>Tells a role of its records and containers as they come in.</summary>
    private CRoleObject Mirror(IGameSceneObject player)
    {
        var role = new CRoleObject { mDataObject = player, job = 1, sex = 2, mLevel = 1 };
        role.currentData = Client.Tables.TemplateManager.GetTemplateData<SkillBaseData>()!.Find(role.job);
        ObjectManager.mRole = role;
        foreach (IRecordView view in role.RecordViews)
        {
            GameTable? table = player.GetTable(view.TableName);
            for (int row = 0; row < table?.GetRowCount(); row++)
                view.OnRecordNewRow(table, row);
            Assert.Equal(table?.GetRowCount() ?? 0, view.Count);
        }
        foreach (DataViewListener listener in CRoleObject.ContainerViews)
        {
            IGameView view = _client.Core.GetView($"{listener.ViewId}")!;
            listener.on_create_view(view);
            view.Foreach((index, item) =>
            {
                listener.on_view_addObject(item, int.Parse(index));
                return false;
            });
        }
        return role;
    }
}
