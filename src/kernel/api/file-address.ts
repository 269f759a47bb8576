import { toOwnPath, toSafeAddress } from "@/kit/values/web-address";
import { buildApiAddress, climbs } from "./address";

/** A file's address, where it is a safe one. The server gives its own from its root. */
export function fileAddress(address?: string | null): string | null {
  const safe = toSafeAddress(address);
  if (!safe || !toOwnPath(safe)) return safe;
  return climbs(safe) ? null : buildApiAddress(safe);
}
