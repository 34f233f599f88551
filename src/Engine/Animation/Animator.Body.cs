/*
 * Holds the part of the animator that concerns bodies, goals, target matching and recording,
 * mostly as plain storage or fixed answers. Goals and hints live in two small arrays that the
 * accessors reach through At, which hands out a reference to the entry. The root properties are
 * the exception: they pass straight through to the object's transform. Nothing here needs a
 * controller or a rig, so it can be called in any order.
 */
using System.Numerics;

namespace Kelmo.Engine;

// Models here have no human rig, records no past and match no targets: what is set is kept and given back.
public partial class Animator
{
    /// <summary>
    /// Each entry is made with new() so that its rotation starts as identity. A bare array of four
    /// would hold rotations of four zeros.
    /// </summary>
    readonly Reach[] goals = [new(), new(), new(), new()];
    readonly Reach[] hints = [new(), new()];

    /// <summary>
    /// Takes effect on the object at once, unlike BodyPosition, which is only remembered.
    /// </summary>
    public Vector3 RootPosition
    {
        get => Transform.Position;
        set => Transform.Position = value;
    }

    public Quaternion RootRotation
    {
        get => Transform.Rotation;
        set => Transform.Rotation = value;
    }

    public bool ApplyRootMotion { get; set; }

    public Vector3 BodyPosition { get; set; }

    public Quaternion BodyRotation { get; set; } = Quaternion.Identity;

    public bool StabiliseFeet { get; set; }

    public float FeetPivotWeight { get; set; }

    public float PlaybackTime { get; set; }

    public float RecordingStart { get; set; }

    public float RecordingStop { get; set; }

    public Avatar? Avatar { get; set; }

    public bool LayersAffectMassCentre { get; set; }

    public bool IsOptimisable => false;

    public bool IsHuman => false;

    public bool HasRootMotion => false;

    public float HumanScale => 1;

    /// <summary>
    /// No motion is ever reported, in keeping with ApplyRootMotionNow, which does nothing.
    /// </summary>
    public Vector3 DeltaPosition => Vector3.Zero;

    public Quaternion DeltaRotation => Quaternion.Identity;

    public Vector3 Velocity => Vector3.Zero;

    public Vector3 AngularVelocity => Vector3.Zero;

    public bool HasTransformHierarchy => true;

    public float GravityWeight => 0;

    public float PivotWeight => 0;

    public Vector3 PivotPosition => Vector3.Zero;

    public bool IsMatching => false;

    public Vector3 TargetPosition { get; private set; }

    public Quaternion TargetRotation { get; private set; } = Quaternion.Identity;

    public RecorderMode RecorderMode { get; private set; }

    public bool HasPlayables => false;

    public GraphHandle Graph => default;

    public float LeftFootBottom => 0;

    public float RightFootBottom => 0;

    public Vector3 GetGoalPosition(int goal) => At(goals, goal).Position;

    /// <summary>
    /// At returns a reference, so this changes the stored entry and not a copy of the struct. For
    /// goal 7, or for -1, which becomes 4294967295 as a uint, the entry written is number 0.
    /// </summary>
    public void SetGoalPosition(int goal, Vector3 position) => At(goals, goal).Position = position;

    public Quaternion GetGoalRotation(int goal) => At(goals, goal).Rotation;

    public void SetGoalRotation(int goal, Quaternion rotation) => At(goals, goal).Rotation = rotation;

    public float GetGoalPositionWeight(int goal) => At(goals, goal).Weight;

    public void SetGoalPositionWeight(int goal, float weight) => At(goals, goal).Weight = weight;

    public float GetGoalRotationWeight(int goal) => At(goals, goal).RotationWeight;

    public void SetGoalRotationWeight(int goal, float weight) => At(goals, goal).RotationWeight = weight;

    public Vector3 GetHintPosition(int hint) => At(hints, hint).Position;

    public void SetHintPosition(int hint, Vector3 position) => At(hints, hint).Position = position;

    public float GetHintWeight(int hint) => At(hints, hint).Weight;

    public void SetHintWeight(int hint, float weight) => At(hints, hint).Weight = weight;

    /// <summary>
    /// Accepted and dropped: nothing is stored, and the pose stays as the layers made it.
    /// </summary>
    public void SetLookAtPosition(Vector3 position)
    {
    }

    public void SetLookAtWeight(float weight, float body = 0, float head = 1, float eyes = 0, float clamp = 0.5f)
    {
    }

    public void SetBoneRotation(int bone, Quaternion rotation)
    {
    }

    /// <summary>
    /// Position and rotation are at once readable as the target. Body part, mask and times are
    /// ignored, and IsMatching stays false.
    /// </summary>
    public void MatchTarget(Vector3 position, Quaternion rotation, int bodyPart, MatchWeightMask mask, float start,
        float end = 1) =>
        (TargetPosition, TargetRotation) = (position, rotation);

    public void InterruptMatch(bool complete = true)
    {
    }

    public void SetTarget(int bodyPart, float time)
    {
    }

    /// <summary>Only human rigs know their bones by number.</summary>
    public Transform? BoneTransform(int bone) => null;

    /// <summary>
    /// Only the reported mode changes. Playback and recording share this one value, so starting
    /// either replaces the other and both stop methods lead to Off.
    /// </summary>
    public void StartPlayback() => RecorderMode = RecorderMode.Playback;

    public void StopPlayback() => RecorderMode = RecorderMode.Off;

    /// <summary>
    /// The number of frames is ignored; no room is set aside for them.
    /// </summary>
    public void StartRecording(int frames) => RecorderMode = RecorderMode.Recording;

    public void StopRecording() => RecorderMode = RecorderMode.Off;

    /// <summary>A number that stands for no part of the body means the first.</summary>
    static ref Reach At(Reach[] parts, int index) => ref parts[(uint)index < (uint)parts.Length ? index : 0];

    /// <summary>
    /// The empty parameter list gives the struct a constructor that runs the initialiser of
    /// Rotation. default(Reach) skips it.
    /// </summary>
    struct Reach()
    {
        public Vector3 Position;
        public Quaternion Rotation = Quaternion.Identity;
        public float Weight;
        public float RotationWeight;
    }
}
