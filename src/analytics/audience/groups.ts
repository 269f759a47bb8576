/** In per cent; 0 of nothing. */
export const shareOf = (part: number, total: number): number => (total > 0 ? (part * 100) / total : 0);
