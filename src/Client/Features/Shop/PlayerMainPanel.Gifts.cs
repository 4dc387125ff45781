using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.MainView;

// What the player can buy or fetch.
public partial class PlayerMainPanel
{
    private void ShowChargeGos(IGameSceneObject? obj) => Unbuilt.Here();

    private void SetGiftReceiveBtnState(params object?[] args) => Unbuilt.Here();

    private void OnLevelGiftRecordChanged(RecordMode mode, string giftId, LevelGiftRecordItem gift) => Unbuilt.Here();

    private void ForgetGifts() => Unbuilt.Here();
}
