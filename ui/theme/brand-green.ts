/** The product's own green, where neither a palette nor a business's colours are at hand. */
export const BRAND_GREEN = '#007a55';
