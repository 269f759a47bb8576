import type { CSSProperties } from "react";
import { Chip as KitChip } from "../badges/Chip";

interface ChipProps {
  value: string;
  isSelected?: boolean;
  disableClear?: boolean;
  style?: CSSProperties;
  onSelectChip?: (value: string) => void;
  handleRemove?: (value: string) => void;
}

/** The older face of the kit's chip, whose handlers are given its value. */
export function Chip({ value, disableClear = false, onSelectChip, handleRemove, ...rest }: ChipProps) {
  return (
    <KitChip
      {...rest}
      text={value}
      onPress={onSelectChip && (() => onSelectChip(value))}
      onRemove={disableClear ? undefined : () => handleRemove?.(value)}
    />
  );
}
