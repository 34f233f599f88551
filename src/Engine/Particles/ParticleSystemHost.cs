namespace Kelmo.Engine;

/// <summary>Members for the host program; scripts do not see them.</summary>
public static class ParticleSystemHost
{
    extension(ParticleSystem system)
    {
        /// <summary>The larger the object, the larger the particles and the ways between it and them.</summary>
        public bool GrowsWithObject
        {
            get => system.GrowsWithObject;
            set => system.GrowsWithObject = value;
        }
    }
}
