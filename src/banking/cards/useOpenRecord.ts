import { useLocation, useSearchParams } from "react-router";
import { useStepBack } from "@/kernel/lists/useStepBack";

/** The id of the record that is open over its list. It is kept in the address, so that other pages can link to it; Back closes it. */
export function useOpenRecord(name: string) {
  const [address, setAddress] = useSearchParams();
  const { state } = useLocation();
  const stepBack = useStepBack();
  function open(id?: string) {
    if (!id && state?.isOverList) return stepBack();
    const next = new URLSearchParams(address);
    if (id) next.set(name, id);
    else next.delete(name);
    const isOpen = address.has(name);
    setAddress(next, {
      replace: isOpen,
      preventScrollReset: true,
      state: isOpen ? state : { ...state, isOverList: !!id },
    });
  }
  return { id: address.get(name), open, close: () => open() };
}
