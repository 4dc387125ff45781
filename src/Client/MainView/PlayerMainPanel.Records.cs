using Orrin.Client.Records;

namespace Orrin.Client.MainView;

// What the player's records and containers tell the main window.
public partial class PlayerMainPanel
{
    /// <summary>Shows the bonus of an event that has begun among the buffs.</summary>
    public void EventBuffAddCallBack(EventBuffRecordItem buff) => Unbuilt.Here();

    public void EventBuffChangedCallBack(EventBuffRecordItem buff) => Unbuilt.Here();

    public void EventBuffRemoveCallBack(EventBuffRecordItem buff) => Unbuilt.Here();
}
