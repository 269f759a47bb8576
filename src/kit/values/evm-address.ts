/** A wallet's or a contract's address on Ethereum or Polygon. */
export const isEvmAddress = (text: string): boolean => /^0x[\da-f]{40}$/i.test(text);
