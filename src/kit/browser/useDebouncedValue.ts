import { useEffect, useEffectEvent, useState } from "react";

/** The value as it was when it last stayed the same for the delay (milliseconds). The key says what a change is. */
export function useDebouncedValue<Value>(value: Value, delay: number, key: unknown = JSON.stringify(value)): Value {
  const [settled, setSettled] = useState(() => value);
  const settle = useEffectEvent(() => setSettled(() => value));
  useEffect(() => {
    const timer = setTimeout(() => settle(), delay);
    return () => clearTimeout(timer);
  }, [key, delay]);
  return settled;
}
