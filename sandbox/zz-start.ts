import { openDatabase } from '@/sandbox/database';
async function main() {
const db = await openDatabase();
await db.query('select 1');
await db.close();
}
void main();
