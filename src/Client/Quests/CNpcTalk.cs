using Orrin.Client.Objects;

namespace Orrin.Client.Quests;

/// <summary>What an NPC says by itself.</summary>
public partial class CNpcTalk(CNpcObject npc)
{
    public enum NpcTye
    {
        /// <summary>Whenever it likes.</summary>
        Self = 1,

        /// <summary>By turns with others.</summary>
        Control = 2,
    }

    private readonly CNpcObject _npc = npc;

    public void StartTalk(string uid) => Unbuilt.Here(_npc);

    public void OnShow() => Unbuilt.Here();

    public void OnHide() => Unbuilt.Here();

    public void StopTalk(CNpcObject cnpc) => Unbuilt.Here();

    /// <summary>Says one of its special lines.</summary>
    public void ShowTalk(int index) => Unbuilt.Here();
}
