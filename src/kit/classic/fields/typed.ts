// What people type into number fields: digits only, no sign, no grouping.

export const isIntegerText = (text: string): boolean => /^\d+$/.test(text.trim());

export const isDecimalText = (text: string): boolean => /^(\d+\.?\d*|\.\d+)$/.test(text.trim());
