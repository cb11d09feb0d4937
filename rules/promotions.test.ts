import { expect, test } from 'vitest';
import { promotionalPrice } from './promotions';

const now = '2024-05-01T12:00:00.000Z';

test.each([
  [{ discountPercent: 25 }, 14.99],
  [{ discountPercent: 25, discountEndsAt: '2024-05-01T12:00:00.001Z' }, 14.99],
  [{ discountPercent: 25, discountEndsAt: now }, 19.99],
  [{ discountPercent: 25, discountEndsAt: 'some day' }, 14.99],
  [{ discountPercent: 100 }, 19.99],
  [{}, 19.99],
])('19.99 with %j is %d', (promotion, price) => {
  expect(promotionalPrice(19.99, promotion, now)).toBe(price);
});
