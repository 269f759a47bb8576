/**
 * Names the two sort fields by the exact strings they carry.
 */
export const SORT_FIELDS = { NAME: "Name", DATE: "Date" } as const;
