/** An iPad calls itself a Mac; only its touch screen gives it away. */
export const isIOS = (): boolean =>
  /iPhone|iPad|iPod/.test(navigator.userAgent) || (/Mac/.test(navigator.userAgent) && navigator.maxTouchPoints > 1);

export const isApple = (): boolean => /Mac|iPhone|iPad|iPod/.test(navigator.userAgent);

export const isMac = (): boolean => isApple() && !isIOS();
