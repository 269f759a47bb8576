import { useSearchParams } from "react-router";
import { useIsHere } from "@/kernel/lists/useGoOn";

/** Whether a page's create dialog is open: `?create=1` says so, for links and after the lock. */
export function useCreateRequest() {
  const [address, setAddress] = useSearchParams();
  const isHere = useIsHere();
  function setCreating(isOpen: boolean) {
    if (!isHere()) return;
    const others = [...address].filter(([name]) => name !== "create");
    setAddress(isOpen ? [...others, ["create", "1"]] : others, { replace: true, preventScrollReset: true });
  }
  return [address.has("create"), setCreating] as const;
}
