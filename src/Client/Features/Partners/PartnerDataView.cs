using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features.Partners;

/// <summary>The player's partners: who they are and whether they fight, which is what their record tables ask.</summary>
public sealed partial class PartnerDataView() : DataViewListener(DataViewRecordNameDefine.VIEWPORT_PARTNER)
{
    /// <summary>Each partner by its id.</summary>
    public readonly OrderedDictionary<string, PartnerDataViewObjectItem> dicPartnerDataViewObject = [];

    public override void on_create_view(IGameView view) => dicPartnerDataViewObject.Clear();

    public override void on_delete_view() => dicPartnerDataViewObject.Clear();

    public override void on_view_addObject(IGameObject obj, int index)
    {
        var partner = new PartnerDataViewObjectItem { partnerID = obj.Text("Config"), objIndex = index };
        dicPartnerDataViewObject[partner.partnerID] = partner;
        Read(partner, obj);
    }

    public override void on_view_removeObject(IGameObject obj, int index)
    {
        if (At(index) is { } partner)
            dicPartnerDataViewObject.Remove(partner.partnerID);
    }

    protected override void on_view_object_prop_changed(IGameObject obj, int index, string strName)
    {
        if (At(index) is { } partner)
            Read(partner, obj);
    }

    private static void Read(PartnerDataViewObjectItem partner, IGameObject obj)
    {
        partner.fightState = (PartnerWorkState)obj.Int("Work");

        // Its growth, its gifts and its rest, and the role's news of them.
        Unbuilt.Here();
    }

    private PartnerDataViewObjectItem? At(int index) => dicPartnerDataViewObject.Values.FirstOrDefault(partner => partner.objIndex == index);
}
