using Kelmo;
using Kelmo.Engine;
using Kelmo.Lua;

[assembly: LuaClass("UI", typeof(UIRoot))]
[assembly: LuaMember(typeof(UIRoot), nameof(UIRoot.Current), Name = "Instance")]
[assembly: LuaClass("UI", typeof(UIPanel))]
[assembly: LuaClass("UI", typeof(UIResManager))]
[assembly: LuaMember(typeof(UIResManager), nameof(UIResManager.Current), Name = "Instance")]
[assembly: LuaClass("UI", typeof(UIDepth))]
[assembly: LuaDelegate("Delegates", typeof(Action<UIResRequest>), Name = "RequestAction")]

[assembly: LuaClass("UI", typeof(UIUtil))]
[assembly: LuaClass("UI", typeof(UISceneObjectUtil))]
[assembly: LuaClass("UI", typeof(UITransformUtil))]
[assembly: LuaClass("UI", typeof(UIRectTransformUtil))]
[assembly: LuaClass("UI", typeof(UIComponentUtil))]
[assembly: LuaClass("UI", typeof(UIColorUtil))]

[assembly: LuaClass("UI", typeof(ButtonLuaListener), Include = [typeof(PressLuaListener)])]
[assembly: LuaClass("UI", typeof(ClickLuaListener), Include = [typeof(PressLuaListener)])]
[assembly: LuaClass("UI", typeof(DragLuaListener))]
[assembly: LuaClass("UI", typeof(EventLuaListener))]
[assembly: LuaClass("UI", typeof(DropdownLuaListener))]
[assembly: LuaClass("UI", typeof(InputFieldLuaListener))]
[assembly: LuaClass("UI", typeof(ToggleLuaListener))]
[assembly: LuaDelegate("UI.DragLuaListener", typeof(DragLuaListener.PointerEventDataDelegate))]

[assembly: LuaClass("UI", typeof(PenetrateClickEventer))]
[assembly: LuaClass("UI", typeof(PenetratePointerEventer))]
[assembly: LuaClass("UI", typeof(PenetrateDragEventer))]
[assembly: LuaClass("UI", typeof(PenetrateEventer))]
[assembly: LuaClass("UI", typeof(PenetrateScrollRectEventer))]

[assembly: LuaClass("UI", typeof(UIVirtualList))]
[assembly: LuaDelegate("UI.UIVirtualList", typeof(UIVirtualList.OnBoolDelegate))]
[assembly: LuaDelegate("UI.UIVirtualList", typeof(UIVirtualList.OnViodDelegate))]

[assembly: LuaClass("UI", typeof(UIRichText))]
[assembly: LuaClass("UI.UIRichText", typeof(RichTextElement))]
[assembly: LuaClass("UI.UIRichText", typeof(RichTextPoolEntry))]
[assembly: LuaClass("UI", typeof(TextOutline))]
[assembly: LuaClass("UI", typeof(UIClipper))]

[assembly: LuaClass("", typeof(HUDText))]
[assembly: LuaMember(typeof(HUDText), nameof(HUDText.Attach), Name = nameof(HUDText.AttachSimple))]
[assembly: LuaClass("", typeof(HUDTextControl))]
[assembly: LuaClass("", typeof(UIMeshText))]
[assembly: LuaClass("", typeof(UIFollowTarget))]
[assembly: LuaMember(
    typeof(UIFollowTarget), nameof(UIFollowTarget.FollowCulled), Name = nameof(UIFollowTarget.Follow))]
[assembly: LuaMember(
    typeof(UIFollowTarget), nameof(UIFollowTarget.FollowAsCentre), Name = nameof(UIFollowTarget.Follow))]

[assembly: LuaClass("UI", typeof(BasePostMaterial))]
[assembly: LuaClass("UI", typeof(BasePostUIMaterial))]
[assembly: LuaClass("UI", typeof(PostUIDiscolorMaterial))]
[assembly: LuaClass("UI", typeof(PostUIDissolveMaterial))]
[assembly: LuaClass("UI", typeof(PostUIFrostedGlassMaterial))]
[assembly: LuaClass("UI", typeof(PostUIGrayMaterial))]
[assembly: LuaClass("UI", typeof(PostUILinearDodgeMaterial))]
