using System.Linq;
using Orrin.Client.Resources;
using Orrin.Client.Tables;
using Orrin.Client.Ui;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Windows;

namespace Orrin.Client.Units.Stages;

/// <summary>A window to try bodies in windows with: drag the one on the left to turn it.</summary>
public sealed class ModelTrialPanel : PanelLogic
{
    private readonly List<RoleModel> _looks = [];
    private ModelUIFactory.UIModelInfo? _one;
    private ModelUIFactory.UIModelsInfo? _several;
    private int _shown;

    protected override void OnInit()
    {
        foreach (var role in TemplateManager.GetTemplateData<RoleInfoData>()?.GetAll() ?? [])
            _looks.Add(new() { modelId = role.HighModel, path = ResourceDefine.ObjectPath, gender = role.Sex });
        BindButton("CloseBtn", HideSelf);
        BindButton("NextBtn", () => Show(_shown + 1));
        BindButton("WeaponBtn", () =>
        {
            _looks[_shown].weapenModel = _looks[_shown].weapenModel.Length == 0 ? "11" : "";
            Show(_shown);
        });
    }

    protected override void OnOpen(params object?[] showParams)
    {
        Show(4);
        ModelUIFactory.CreateUIModels("RenderTextureModel", Need<RawImage>("Several/Picture"), [.. _looks.Take(3)], lastInfo: _several, callback: info => _several = info);
    }

    protected override void OnHide()
    {
        ModelUIFactory.DestroryUIModel(_one, entire: true);
        ModelUIFactory.DestroryUIModel(_several, entire: true);
        (_one, _several) = (null, null);
    }

    protected override void OnClose(bool forceClose) => OnHide();

    private void Show(int index)
    {
        _shown = index % _looks.Count;
        Node picture = Need("One/Picture");
        ModelUIFactory.CreateUIModel("RenderTextureModel", picture.GetComponent<RawImage>(), picture, _looks[_shown], lastInfo: _one, callback: info => _one = info);
    }
}

public sealed class ModelTrialStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<ModelTrialPanel>();
}
