import { createContext, useContext, type ComponentPropsWithoutRef } from "react";
import { cn } from "../cn";

/** For fields that are no native controls, which a disabled fieldset doesn't reach. */
export const ReadOnlyContext = createContext(false);

/** Disables every control inside it while `disabled`; the content can still be read and copied. */
export function ReadOnlySection({ disabled = false, className, ...rest }: ComponentPropsWithoutRef<"fieldset">) {
  const isOff = useContext(ReadOnlyContext) || disabled;
  return (
    <ReadOnlyContext value={isOff}>
      <fieldset {...rest} disabled={disabled} className={cn("tw:min-w-0", disabled && "tw:opacity-70", className)} />
    </ReadOnlyContext>
  );
}
