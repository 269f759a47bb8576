import { toOwnPath, toSafeAddress } from "@/kit/values/web-address";
import { buildApiAddress } from "./address";

/** A file's address, where it is a safe one. The server gives its own from its root. */
export function fileAddress(address?: string | null): string | null {
  const safe = toSafeAddress(address);
  return safe && toOwnPath(safe) ? buildApiAddress(safe) : safe;
}
