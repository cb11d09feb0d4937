export default require.context('.', false, /\.json$/);
