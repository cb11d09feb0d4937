// Before the router: the system may start the app for this alone, and then no screen is ever drawn.
import '@/features/planning/location-task';
import 'expo-router/entry';
