using Orrin.Client.Records;

namespace Orrin.Client.MainView;

// The bonus of a running event, among the buffs.
public partial class PlayerMainPanel
{
    public void EventBuffAddCallBack(EventBuffRecordItem buff) => Unbuilt.Here();

    public void EventBuffChangedCallBack(EventBuffRecordItem buff) => Unbuilt.Here();

    public void EventBuffRemoveCallBack(EventBuffRecordItem buff) => Unbuilt.Here();
}
