/*
 * Tries out ModelUIFactory in a panel with one picture of a single model and one of a group. The
 * buttons change _index or a look's weapon and then call Show, which creates the model anew. The
 * callbacks keep the latest info, which is passed as lastInfo to the next creation and destroyed
 * on hiding.
 */
namespace Orrin.Client.Units.Stages;

/// <summary>A window that shows a single model, which can be turned, and a group of models.</summary>
public sealed class ModelTrialPanel : PanelLogic
{
    private static readonly string[] s_weapons = ["spear_2", "fan_2", "sabre_2"];

    private readonly RoleModel[] _looks =
        [CreateLook("11"), CreateLook("12"), CreateLook("21"), CreateLook("22"), CreateLook("31"), CreateLook("32")];
    private ModelUIFactory.UIModelInfo? _single;
    private ModelUIFactory.UIModelsInfo? _group;
    private int _index;

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("NextBtn", () => Show(_index + 1));
        BindButton("WeaponBtn", () =>
        {
            // Two neighbouring looks share a career, so index 4 or 5 halves to 2 and takes
            // "sabre_2". The choice is kept in the look and survives a change of model.
            _looks[_index].weapenModel = _looks[_index].weapenModel.Length == 0 ? s_weapons[_index / 2] : "";
            Show(_index);
        });
    }

    protected override void OnOpen(params object?[] showParams)
    {
        Show(4);
        ModelUIFactory.CreateUIModels("RenderTextureModel", Need<RawImage>("Several/Picture"), _looks[..3], lastInfo: _group,
            callback: info => _group = info);
    }

    protected override void OnHide()
    {
        ModelUIFactory.DestroyAndClear(ref _single);
        ModelUIFactory.DestroyAndClear(ref _group);
    }

    protected override void OnClose(bool forceClose) => OnHide();

    /// <param name="model">Its second digit is the sex.</param>
    private static RoleModel CreateLook(string model) => new() { modelId = model, gender = model[1] - '0' };

    private void Show(int index)
    {
        // Wraps round: after index 5, the next button asks for 6 and gets 0.
        _index = index % _looks.Length;
        Node picture = Need("One/Picture");
        ModelUIFactory.CreateUIModel("RenderTextureModel", picture.GetComponent<RawImage>(), picture, _looks[_index],
            lastInfo: _single, callback: info => _single = info);
    }
}

public sealed class ModelTrialStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<ModelTrialPanel>();
}
