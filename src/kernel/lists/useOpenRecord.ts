import { useCallback } from "react";
import { useLocation, useSearchParams } from "react-router";
import { useIsHere } from "./useGoOn";
import { OVER_LIST, useStepBack } from "./useStepBack";

/** The id of the record that is open over its list. It is in the address, so that pages can link to it; Back closes it. */
export function useOpenRecord(name: string) {
  const [address, setAddress] = useSearchParams();
  const { state } = useLocation();
  const stepBack = useStepBack();
  const isHere = useIsHere();
  const open = useCallback(
    (id?: string) => {
      if (!id && state?.isOverList) return stepBack();
      if (!isHere()) return;
      const next = new URLSearchParams(address);
      if (id) next.set(name, id);
      else next.delete(name);
      const isOverList = !!id && !address.has(name);
      setAddress(next, {
        replace: !isOverList,
        preventScrollReset: true,
        state: isOverList ? { ...state, ...OVER_LIST } : state,
      });
    },
    [name, address, setAddress, state, stepBack, isHere],
  );
  return { id: address.get(name), open, close: () => open() };
}
