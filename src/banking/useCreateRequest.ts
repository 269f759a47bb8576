import { useState } from "react";
import { useSearchParams } from "react-router";

/** Whether a page's create dialog is open. A link opens it with `?create=1`, which closing takes away. */
export function useCreateRequest() {
  const [address, setAddress] = useSearchParams();
  const [isCreating, setIsCreating] = useState(address.has("create"));
  function setCreating(isOpen: boolean) {
    setIsCreating(isOpen);
    if (address.has("create"))
      setAddress(
        [...address].filter(([name]) => name !== "create"),
        { replace: true },
      );
  }
  return [isCreating, setCreating] as const;
}
