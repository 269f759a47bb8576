import { useSearchParams } from "react-router";

/** The id of the record that is open over its list. It is kept in the address, so that other pages can link to it. */
export function useOpenRecord(name: string) {
  const [address, setAddress] = useSearchParams();
  function open(id?: string) {
    const next = new URLSearchParams(address);
    if (id) next.set(name, id);
    else next.delete(name);
    setAddress(next, { replace: true, preventScrollReset: true });
  }
  return { id: address.get(name), open, close: () => open() };
}
