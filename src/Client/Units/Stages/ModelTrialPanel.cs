namespace Orrin.Client.Units.Stages;

/// <summary>A window to try bodies in windows with: drag the one on the left to turn it.</summary>
public sealed class ModelTrialPanel : PanelLogic
{
    private static readonly string[] s_weapons = ["spear_2", "fan_2", "sabre_2"];

    private readonly RoleModel[] _looks = [LookOf("11"), LookOf("12"), LookOf("21"), LookOf("22"), LookOf("31"), LookOf("32")];
    private ModelUIFactory.UIModelInfo? _one;
    private ModelUIFactory.UIModelsInfo? _several;
    private int _shown;

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("NextBtn", () => Show(_shown + 1));
        BindButton("WeaponBtn", () =>
        {
            _looks[_shown].weapenModel = _looks[_shown].weapenModel.Length == 0 ? s_weapons[_shown / 2] : "";
            Show(_shown);
        });
    }

    protected override void OnOpen(params object?[] showParams)
    {
        Show(4);
        ModelUIFactory.CreateUIModels("RenderTextureModel", Need<RawImage>("Several/Picture"), _looks[..3], lastInfo: _several,
            callback: info => _several = info);
    }

    protected override void OnHide()
    {
        ModelUIFactory.GiveBack(ref _one);
        ModelUIFactory.GiveBack(ref _several);
    }

    protected override void OnClose(bool forceClose) => OnHide();

    /// <param name="model">Its second digit is the sex.</param>
    private static RoleModel LookOf(string model) => new() { modelId = model, gender = model[1] - '0' };

    private void Show(int index)
    {
        _shown = index % _looks.Length;
        Node picture = Need("One/Picture");
        ModelUIFactory.CreateUIModel("RenderTextureModel", picture.GetComponent<RawImage>(), picture, _looks[_shown],
            lastInfo: _one, callback: info => _one = info);
    }
}

public sealed class ModelTrialStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<ModelTrialPanel>();
}
