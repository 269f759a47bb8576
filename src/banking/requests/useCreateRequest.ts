import { useSearchParams } from "react-router";

/** Whether a page's create dialog is open: `?create=1` says so, for links and after the lock. */
export function useCreateRequest() {
  const [address, setAddress] = useSearchParams();
  function setCreating(isOpen: boolean) {
    const others = [...address].filter(([name]) => name !== "create");
    setAddress(isOpen ? [...others, ["create", "1"]] : others, { replace: true, preventScrollReset: true });
  }
  return [address.has("create"), setCreating] as const;
}
