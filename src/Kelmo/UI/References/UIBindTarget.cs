namespace UILib;

/// <summary>Marks classes whose fields a view binder fills.</summary>
public interface UIBindTarget;
