using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using System.Globalization;

namespace Orrin.Client.Units;

/// <summary>The plate of monsters except bosses, and of escorted NPCs: the name, and always a health bar.</summary>
[Layout("PlayerHeadPanel/MonsterName")]
public sealed class NpcHeadInfoItem : HeadInfoItem
{
    private Slider? _slider;

    /// <summary>The names of small beasts must show before they attack, too.</summary>
    private protected override float MinReadDistance => 32;

    public override void UpdateUI(Camera mainCamera, Canvas canvas)
    {
        base.UpdateUI(mainCamera, canvas);
        if (obj != null && _slider != null)
            _slider.Value = PlayerHeadInfoItem.HealthShareOf(obj);
    }

    /// <summary>Shows the monster's score in a melee battle.</summary>
    public void SetScore()
    {
        int score = GameSceneManager.GetSceneMode() == SceneMode.MeleeBattle ? CNpcObject.CObjAsCNpc(obj)?.mNpcInfo!.FrontierScore ?? 0 : 0;
        if (GetText("FrontierTScoreText") is not { } text)
            return;
        text.Node.Active = score > 0;
        text.Content = score.ToString(CultureInfo.InvariantCulture);
    }

    protected override void OnOpen(params object?[] args)
    {
        base.OnOpen(args);
        bool isFriend = CNpcObject.CObjAsCNpc(obj)?.mNpcInfo is { } row
            && (row.Script == ObjPropDefine.ScriptFroTower ? !IsEnemy(obj!) : row.NpcType == (int)CNpcObject.NpcType.ConvoyNpc);
        BindActive(Need("RSlider"), !isFriend);
        BindActive(Need("GSlider"), isFriend);
        _slider = Need<Slider>(isFriend ? "GSlider" : "RSlider");
        SetScore();
    }
}
