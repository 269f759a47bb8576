// Readers that turn loosely typed fields of the API into values of the client.

export const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === "object" && value !== null;

/** Such as `expected_version` or `lockVersion`. */
export const isVersionName = (name: string): boolean => /^(version|revision)$|(_v|V)ersion$|(_r|R)evision$/.test(name);

export const unwrapData = (value: unknown): unknown => (isObject(value) && "data" in value ? value.data : value);

export function toFiniteNumber(value: unknown): number | null {
  const number = typeof value === "string" && value.trim() ? Number(value) : value;
  return typeof number === "number" && Number.isFinite(number) ? number : null;
}

export const toNumberOr = (value: unknown, fallback = 0): number => toFiniteNumber(value) ?? fallback;

export function toPositiveSafeInteger(value: unknown): number | null {
  const number = toFiniteNumber(value);
  return number !== null && Number.isSafeInteger(number) && number > 0 ? number : null;
}

export function parseBinaryFlag(value: unknown): boolean | null {
  if (value === true || value === 1 || value === "1") return true;
  if (value === false || value === 0 || value === "0") return false;
  return null;
}

export const isBinaryFlagSet = (value: unknown): boolean => parseBinaryFlag(value) ?? false;

export const readList = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

export const readRecord = (value: unknown): Record<string, unknown> =>
  isObject(value) && !Array.isArray(value) ? value : {};

export const readText = (value: unknown): string | undefined =>
  typeof value === "string" || typeof value === "number" ? String(value) : undefined;

/** A resource's attributes with its id among them. */
export function readResource(value: unknown): Record<string, unknown> {
  const { attributes, ...resource } = readRecord(value);
  return { ...resource, ...readRecord(attributes), id: resource.id };
}

/** A plain record of a list's elements by their indexes, or of another object's members. */
export function toIndexedObject<Value>(
  value: readonly Value[] | Record<string, Value> | null | undefined,
): Record<string, Value> {
  return Object.fromEntries(Object.entries(value ?? {}));
}
