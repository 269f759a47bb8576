import type { QueryClient } from "@tanstack/react-query";

/** The highest version that has been seen of each thing, by which a late answer is told from a new one. */
interface VersionRegister {
  seen: (key: string) => number | null;
  /** Records the version, unless a higher one is known; says whether it was taken. */
  accept: (key: string, version: number) => boolean;
  forget: (key: string) => void;
}

const REGISTER = "version-register";

/** It is kept in the cache, so that it ends with the session. */
export function versionRegister(client: QueryClient): VersionRegister {
  client.setQueryDefaults([REGISTER], { gcTime: Infinity });
  const seen = (key: string) => client.getQueryData<number>([REGISTER, key]) ?? null;
  return {
    seen,
    accept(key, version) {
      const isTaken = version >= (seen(key) ?? version);
      if (isTaken) client.setQueryData([REGISTER, key], version);
      return isTaken;
    },
    forget: (key) => client.removeQueries({ queryKey: [REGISTER, key] }),
  };
}
