/*
 * Declares the callback signatures that EventListener and PressListener use for their fields.
 */
using Kelmo.Engine;

namespace Kelmo;

public delegate void VoidDataDelegate(PointerEvent? pointer);

public delegate void VoidObjDelegate(SceneObject target);

public delegate void VoidBaseDataDelegate(UiEvent? data);
